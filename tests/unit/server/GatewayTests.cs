using System.Net;
using System.Text.Json.Nodes;
using pb;
using Tidewarden.Server;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class GatewayTests : ServerTest
{
    private const string Play = "zhuanpan/play/";

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_repeated_request_gets_the_same_answer_and_happens_once(bool encrypt)
    {
        Start(Options with { Encrypt = encrypt });
        Assert.Equal(encrypt, (bool)Client.Post("appUpdate/check/")["enableEn"]!);
        Control("set tili 10", "next-spin money money money");
        Form spin = Client.Complete();
        byte[] first = Client.Send(Play, spin);
        Client.Post(Play);
        Assert.Equal(first, Client.Send(Play, spin));
        Assert.Equal(8, Amount("tili"));
    }

    [Fact]
    public void Requests_at_the_same_moment_take_turns_and_their_stamps_grow()
    {
        Control("set tili 20", "set money 0", "next-spin " + string.Join(' ', Enumerable.Repeat("3", 40)));
        var replies = new JsonObject[40];
        Parallel.For(0, 40, i => replies[i] = Client.Post(Play));

        JsonObject[] paid = [.. replies.Where(reply => (int)reply["ret"]! == 0).OrderBy(reply => (double)reply["_t"]!)];
        Assert.Equal(Enumerable.Range(0, 20).Reverse(), paid.Select(reply => (int)reply["data"]!["tili"]!));
        Assert.Equal(40, replies.Select(reply => (double)reply["_t"]!).Distinct().Count());
        Assert.Equal(20 * (long)paid[0]["data"]!["money"]!, Amount("money"));
    }

    [Theory]
    [InlineData("_mtkey", "0123")]
    [InlineData("_skey", "")]
    [InlineData("_uid", "100001")]
    public void Each_key_is_checked_and_the_later_of_two_fields_counts(string field, string wrong)
    {
        Form form = Client.Complete();
        form.Add(field, wrong);
        AssertCode(ZALT_ERR.ELoginverify, ScriptedClient.Read(Client.Send(Play, form)));
        AssertCode(ZALT_ERR.Init, Client.Post(Play, new Form { [field] = wrong }));
    }

    [Fact]
    public void With_encryption_on_plain_and_badly_signed_requests_are_refused()
    {
        Start(Options with { Encrypt = true });
        using var plain = new ScriptedClient(Server.Address);
        AssertCode(ZALT_ERR.EForbidden, plain.SignInAsGuest());

        using var request = new HttpRequestMessage(HttpMethod.Post, Server.CgiAddress + Play)
        {
            Content = new ByteArrayContent(BodyCipher.Encrypt(Client.Complete().Encode(), (string)Client.LoginReply["secret"]!)),
            Headers = { { "Zalt-Uid", $"{Client.Uid}" }, { "Zalt-Version", "2.0" },
                { "Zalt-Sign", RequestSignature.Sign(ServerDefaults.BuiltInKey, $"{Client.Uid}", "2.0", "game/update/") } },
        };
        AssertCode(ZALT_ERR.EForbidden, ScriptedClient.Read(plain.Fetch(request)));
    }

    [Theory]
    [InlineData("no/such")]
    [InlineData("zhuanpan/play")]
    [InlineData("Zhuanpan/play/")]
    public void An_unknown_path_is_refused_and_logged(string path)
    {
        AssertCode(ZALT_ERR.EProcNotFound, Client.Post(path));
        Assert.Contains(path, Assert.Single(TakeLog(ServerLogLevel.Warning)));
    }

    [Fact]
    public void Every_protobuf_path_and_call_can_be_refused_in_its_own_form()
    {
        Assert.Equal((int)ZALT_ERR.ELessMoney, Refused<RankRsp>("rank/get/").Ret);
        Assert.Equal(ZALT_ERR.ELessMoney, Refused<passInfoResp>("watchGo/pass/info").Ret);
        Assert.Equal(ZALT_ERR.ELessMoney, Refused<PaycenterInfoRsp>("paycenterInfo/get").Head.Code);

        foreach (CMD command in Enum.GetValues<CMD>().Where(command => command.ToString().EndsWith("Req")))
        {
            Control("refuse 1 100018");
            Rpc reply = Client.Call(command, new CSCommonRsp());
            Assert.Equal(Catalogues.Commands.Find(command + 1) == null ? CMD.ErrInternalRsp : command + 1, reply.Head.Cmd);
            Assert.Equal(ZALT_ERR.ELessMoney, Messages.Parse<PaycenterInfoRsp>(reply.Body.Span).Head.Code);
        }

        T Refused<T>(string path) where T : Google.Protobuf.IMessage, new()
        {
            Control("refuse 1 100018");
            return Messages.Parse<T>(Client.Send(path, Client.Complete()));
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_remote_call_is_answered_with_the_next_command(bool encrypt)
    {
        Start(Options with { Encrypt = encrypt }, typeof(Probe));
        Rpc reply = Client.Call(CMD.DemoReq, new CSCommonRsp { Data = "ahoy" });
        Assert.Equal((CMD.DemoRsp, 7), (reply.Head.Cmd, reply.Head.Seq));
        var body = Messages.Parse<CSCommonRsp>(reply.Body.Span);
        Assert.Equal((true, 0, $"ahoy {Client.Uid}"), (body.HasRet, body.Ret, body.Data));
    }

    [Theory]
    [InlineData("refuse", ZALT_ERR.EStatus, 0)]
    [InlineData("throw", ZALT_ERR.EInternal, 1)]
    public async Task A_refusal_or_a_bug_takes_back_all_that_the_request_did(string end, ZALT_ERR code, int errors)
    {
        Start(Options, typeof(Probe));
        using var socket = await Client.OpenPushSocket();
        await ScriptedClient.NextPush(socket);
        string before = Server.Control.Run("show");

        AssertCode(code, Client.Post("probe/meddle", new Form { ["end"] = end }));

        Assert.Equal(errors, TakeLog(ServerLogLevel.Error).Length);
        Assert.Equal(before, Server.Control.Run("show"));
        Assert.Equal((101, 0), Server.Game.Transact(() => (Server.Game.Players.Cards.Count, Server.Game.Shared.Keys<Probe.Note>().Count)));
        Control("""push {"msgType":"next"}""");
        Assert.Equal("next", (string)(await ScriptedClient.NextPush(socket))!["msgType"]!);
    }

    [Theory]
    [InlineData("config/missing.bytes")]
    [InlineData("config/")]
    [InlineData("..%2Fserver%2FPeople.json")]
    public void The_content_host_has_only_its_own_files(string path)
    {
        Assert.NotEmpty(Client.Table<PlanetConfigAry>(ConfigKeys.IslandConfig).Ary);
        Assert.Equal(HttpStatusCode.NotFound,
            Assert.Throws<HttpRequestException>(() => Client.Download($"{Server.Address}cdn/{path}")).StatusCode);
        Assert.Null(new ContentHost(Server.Game.Tables.HostFolder).Find("cdn/" + Uri.UnescapeDataString(path)));
    }

    [Fact]
    public void A_taken_port_is_told_in_one_line()
    {
        int port = Server.Port;
        Assert.StartsWith($"Port {port} is taken", Assert.Throws<ServerStartException>(() => Start(Options with { Port = port })).Message);
    }

    [Fact]
    public void Nonsense_is_refused_without_an_error_and_the_game_goes_on()
    {
        var nonsense = new Nonsense(Client, [.. FeatureCatalogue.Own.Paths.Keys, RpcEnvelope.Path, "rank/get/"], seed: 3);
        for (int i = 0; i < 300; i++) nonsense.ThrowBytes();
        for (int i = 0; i < 3000; i++) nonsense.ThrowForm();
        AssertCode(ZALT_ERR.Init, Client.Post("game/update/"));
    }

    [Fact]
    public void A_body_beyond_the_limit_is_not_read() => Assert.Throws<HttpRequestException>(() =>
        Client.Post("game/update/", new Form { ["padding"] = new string('x', WebHost.MaxBodyBytes) }));

    private sealed class Probe : Feature
    {
        [Rpc(CMD.DemoReq)]
        public static Reply Echo(Player player, CSCommonRsp request) => Ok(new CSCommonRsp { Data = $"{request.Data} {player.Uid}" });

        [Path("probe/meddle")]
        public Reply Meddle(Player player, Form form)
        {
            Rewards.Add(player, Prop.Money, 5);
            Players.Create();
            Shared.Get<Note>("a");
            _ = Players.Cards;
            Pushes.Send(player.Uid, new { msgType = "meddled" });
            return form.Text("end") == "refuse" ? Refuse(ZALT_ERR.EStatus) : throw new InvalidOperationException("a bug");
        }

        [Saved("note")]
        public sealed class Note;
    }
}
