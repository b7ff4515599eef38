using System.Net.WebSockets;
using pb;
using Tidewarden.Server;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

/// <summary>Something throws on the server while several play. Whoever has nothing to do with it notices nothing.</summary>
public sealed class FaultTests : ServerTest
{
    private const string Cabin = "77";

    [Fact]
    public async Task What_fails_once_a_request_is_saved_makes_it_no_failure_and_keeps_no_push_from_others()
    {
        Start(Options, typeof(Saboteur));
        ScriptedClient other = SignedIn("device-2");
        using ClientWebSocket line = await other.OpenPushSocket();
        await ScriptedClient.NextPush(line);
        AssertCode(ZALT_ERR.Init, Client.Post("fault/afterwards", new Form { ["to"] = other.Uid }));
        Assert.Equal("told", (string)(await ScriptedClient.NextPush(line))!["msgType"]!);
        Assert.Single(TakeLog(ServerLogLevel.Error));
    }

    [Fact]
    public async Task What_waits_for_a_players_line_comes_though_the_first_one_has_failed()
    {
        Start(Options, typeof(Saboteur));
        Control("""push {"msgType":"early"}""");
        Server.Game.Get<Saboteur>().BreaksLines = true;
        using (ClientWebSocket broken = await Client.OpenPushSocket()) Assert.Null(await ScriptedClient.NextPush(broken));
        Control("""push {"msgType":"late"}""");
        Server.Game.Get<Saboteur>().BreaksLines = false;

        using ClientWebSocket line = await Client.OpenPushSocket();
        foreach (string type in (string[])["LoginSucc", "early", "late"])
            Assert.Equal(type, (string)(await ScriptedClient.NextPush(line))!["msgType"]!);
        Assert.Single(TakeLog(ServerLogLevel.Error));
    }

    [Fact]
    public async Task A_line_on_which_something_cannot_be_written_ends_and_the_client_opens_another()
    {
        Start(Options, typeof(Saboteur));
        using var line = new ClientWebSocket { Options = { Proxy = null } };
        await line.ConnectAsync(new Uri($"{Server.Address}fault/line".Replace("http", "ws")), TestContext.Current.CancellationToken);
        await line.SendAsync("Ahoy"u8.ToArray(), WebSocketMessageType.Text, true, TestContext.Current.CancellationToken);
        await Assert.ThrowsAsync<WebSocketException>(() => ScriptedClient.NextPush(line));
        while (TakeLog(ServerLogLevel.Error).Length == 0) await Task.Delay(1, TestContext.Current.CancellationToken);
        Assert.True(Server.Game.Get<Saboteur>().HasClosed);
    }

    [Theory]
    [InlineData("expel")]
    [InlineData("sign-out")]
    public void Whoever_was_to_leave_a_room_by_a_request_that_failed_is_still_in_it(string deed)
    {
        Start(Options, typeof(Saboteur));
        ScriptedClient other = SignedIn("device-2");
        using var chatter = new ScriptedChatter(other);
        Assert.Equal(0, chatter.Enter(Cabin));
        AssertCode(ZALT_ERR.EInternal, Client.Post("fault/" + deed, new Form { ["to"] = other.Uid }));
        Assert.Equal([Cabin], chatter.Beat());
        Assert.Single(TakeLog(ServerLogLevel.Error));
    }

    private sealed class Saboteur : Feature, IChatRooms, ISocketFeature, IListener<PresenceChanged>
    {
        private static InvalidOperationException Fault => new("as asked");

        public bool BreaksLines { get; set; }

        public bool HasClosed { get; private set; }

        public string SocketPath => "fault/line";

        public bool Admits(Player player, string room) => room == Cabin && !player.Claims.Has("expelled");

        public void On(PresenceChanged news)
        {
            if (BreaksLines && news.IsOnline) throw Fault;
        }

        public void Received(SocketPeer peer, byte[] frame)
        {
            peer.SignIn(1);
            peer.SendText(null!);
        }

        public void Closed(SocketPeer peer) => HasClosed = true;

        [Path("fault/afterwards")]
        public Reply FailAfterwards(Form form)
        {
            Game.AfterCommit(() => throw Fault);
            Pushes.Send(form.Int("to"), new { msgType = "told" });
            return Ok();
        }

        [Path("fault/expel")]
        public Reply Expel(Form form)
        {
            Player guest = Players.Get(form.Int("to"));
            guest.Claims.TryOnce("expelled");
            Get<Chat>().EnforceRights(guest);
            throw Fault;
        }

        [Path("fault/sign-out")]
        public Reply SignOut(Form form)
        {
            Get<Sessions>().End(form.Int("to"));
            throw Fault;
        }
    }
}
