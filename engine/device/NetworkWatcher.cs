using System.Net.NetworkInformation;

namespace Tidewarden.Engine;

/// <summary>Keeps the kind of the machine's network, so that asking every frame costs nothing.</summary>
internal static class NetworkWatcher
{
    private static volatile NetworkKind _kind = Look();

    static NetworkWatcher()
    {
        try
        {
            NetworkChange.NetworkAddressChanged += (_, _) => _kind = Look();
        }
        catch (NetworkInformationException)
        {
            // Some sandboxes tell of no changes; the first look then stands.
        }
    }

    public static NetworkKind Kind => _kind;

    private static NetworkKind Look()
    {
        try
        {
            NetworkInterfaceType[] types = NetworkInterface.GetAllNetworkInterfaces()
                .Where(card => card.OperationalStatus == OperationalStatus.Up && card.NetworkInterfaceType != NetworkInterfaceType.Loopback)
                .Select(card => card.NetworkInterfaceType)
                .ToArray();
            if (types.Length == 0) return NetworkKind.None;
            bool onlyMobile = types.All(type => type is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2);
            return onlyMobile ? NetworkKind.Mobile : NetworkKind.Local;
        }
        catch (NetworkInformationException)
        {
            return NetworkKind.Local;
        }
    }
}
