using System.Net.WebSockets;
using pb;
using Tidewarden.Server;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

/// <summary>Something throws on the server while several play. Whoever has nothing to do with it notices nothing.</summary>
public sealed class FaultTests : ServerTest
{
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

    private sealed class Saboteur : Feature
    {
        private static InvalidOperationException Fault => new("as asked");

        [Path("fault/afterwards")]
        public Reply FailAfterwards(Form form)
        {
            Game.AfterCommit(() => throw Fault);
            Pushes.Send(form.Int("to"), new { msgType = "told" });
            return Ok();
        }
    }
}
