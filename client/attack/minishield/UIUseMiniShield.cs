namespace Tidewarden.Client;

/// <summary>Asks whether a building is to get a mini shield.</summary>
public static class UIUseMiniShield
{
    public static IEnumerator Show(OpenParam param, Action<object?>? onClose) => UIManager.Instance.OpenWin(WinID.UIUseMiniShield, onClose, param);

    /// <param name="BuildingIndex">The building's number, from 1.</param>
    /// <param name="IconPosition">Of the mark on its card.</param>
    public sealed record OpenParam(int BuildingIndex, Vector3 IconPosition);
}

public sealed record UIUseMiniShieldTipsOpenParam(Action ConfirmCallback);

/// <summary>Whether the guide to mini shields is still to be shown.</summary>
public static class MiniShieldGuideData
{
    public static bool CanGuide => false;
}
