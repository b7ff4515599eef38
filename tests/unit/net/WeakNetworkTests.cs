using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using Tidewarden.Play;
using Tidewarden.Wire;
using WebRequest = Tidewarden.Engine.WebRequest;

namespace Tidewarden.UnitTests;

/// <summary>A game on another computer than its server, as far as either of them can tell.</summary>
public sealed class WeakNetworkTests : PlayTest
{
    /// <summary>Players have 15 seconds, and the pauses below would last most of a minute.</summary>
    private static readonly TimeSpan SilenceLimit = TimeSpan.FromSeconds(2);

    private static readonly TimeSpan Pause = 3 * SilenceLimit;

    private static MyChatSocket Chat => MyChatMgr.Instance.Socket!;

    private static WebSocketClient Pushes => WebSocketClient.Current!;

    [Fact]
    public void A_line_outlives_a_pause_of_the_game_and_is_replaced_after_a_change_of_address()
    {
        IPAddress? own = NetworkInterface.GetAllNetworkInterfaces()
            .Where(card => card.OperationalStatus == OperationalStatus.Up)
            .SelectMany(card => card.GetIPProperties().UnicastAddresses)
            .Select(entry => entry.Address)
            .FirstOrDefault(address => address.AddressFamily == AddressFamily.InterNetwork && !IPAddress.IsLoopback(address));
        Assert.SkipWhen(own is null, "This computer has no address but loopback, where sockets are not asked whether they still live.");

        Play.ServerOptions = Play.ServerOptions with { Listen = own, SilenceLimit = SilenceLimit };
        using var relay = new Relay(new IPEndPoint(own, Play.Server.Port));
        HttpClient.DefaultProxy = new WebProxy(); // this computer may have one that leads elsewhere
        Web.Transport = new NetworkTransport { SilenceLimit = SilenceLimit };
        GameClient.Start(relay.Address);
        Server("island 3 2 2 2 2 2");
        Play.Frames(1).SignIn().ExpectView("Wheel").ExpectOnline().ExpectCatalogue().Until(() => Chat.IsOpen, () => "there is no chat");
        (int, int) lines = (Pushes.ConnectionID, Chat.ConnectionID);

        // Between two frames, as in a minimised window.
        int heard = 0;
        new Listeners().On(WebSocketClient.EventOf("hb"), () => heard++);
        for (int i = 0; i < 3; i++) Server("send hb");
        Thread.Sleep(Pause);
        Play.Frames(2);
        Assert.Equal((3, lines), (heard, (Pushes.ConnectionID, Chat.ConnectionID)));
        Assert.True(Pushes.IsOpen && Chat.IsOpen);

        // Requests that are under way together leave as many connections behind.
        Server($"delay 3 1s {StorePaths.Purse}");
        WebRequest[] together = [.. Enumerable.Range(0, 3).Select(_ => WebRequest.Post(relay.Address + StorePaths.Purse).Send())];
        Play.Until(() => together.All(request => request.IsDone), () => "the requests are under way");

        // From here on no frame waits long for what may never come.
        Web.Patience = TimeSpan.FromSeconds(1);
        Web.IsQuiet = null;
        relay.ForgetLines();
        Server("send UserAttack damage");
        Play.AllowError(""); // whatever else is under way fails, too
        int failures = 0;
        HTTPOperation request = HTTP.Submit(URLs.FriendList);
        request.SetFailCallback(_ => failures++);
        Play.Until(() => request.IsDone, () => "there is no answer", 60);
        Assert.Equal(1, failures);

        Thread.Sleep(Pause);
        Assert.Equal("no", Server("online"));
        Play.Until(() => Pushes.ConnectionID > lines.Item1 && Chat.ConnectionID > lines.Item2, () => "a line is still dead", 30);
        Play.Until(() => Chat.IsOpen, () => "the chat has not come back").ExpectOnline().ExpectIsland(3, "1d,2,2,2,2");
    }
}
