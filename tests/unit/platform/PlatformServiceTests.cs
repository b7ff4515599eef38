using System.Net;
using System.Text;
using System.Text.Json.Nodes;
using Google.Protobuf;
using Quorvel;
using Tidewarden.Server;
using Tidewarden.Wire;
using Wrenfield.Quorvel.Proto;

namespace Tidewarden.UnitTests;

public sealed class PlatformServiceTests : ServerTest
{
    private static readonly HttpClient Http = new(new SocketsHttpHandler { UseProxy = false });

    private string _device = "";
    private string _session = "";

    private List<KeptRecord> Kept => Server.Game.Transact(() => Server.Game.Get<PlatformStore>().Records());

    [Fact]
    public void A_device_cannot_choose_its_id()
    {
        VerifyDeviceIDRsp first = Verify("mine"), again = Verify(first.DeviceID);
        Assert.Equal(DeviceVerifyResult.New, first.VerifyResult);
        Assert.Equal(DeviceVerifyResult.Update, again.VerifyResult);
        Assert.Equal(first.DeviceID, again.DeviceID);
        Assert.NotEqual("mine", first.DeviceID);
        Assert.Equal(DeviceVerifyResult.DeviceVerifyReject, VerifyDeviceIDRsp.Parser.ParseFrom(Post("verify_device", [0xFF])).VerifyResult);
    }

    [Fact]
    public void A_login_needs_the_app_its_secret_a_verified_device_and_its_description()
    {
        Assert.Equal([50, 50, 404, 60, 0], new Action<LoginReq>[]
        {
            login => login.AppID = "other", login => login.AppSecret = "", login => login.DeviceID = "mine", login => login.AppInfo = null, _ => { },
        }.Select(change => Login(change).Head.Code));
        Assert.Equal(10, LoginRsp.Parser.ParseFrom(Post("login", [0xFF])).Head.Code);
    }

    [Fact]
    public void Uploads_are_taken_once_in_order_and_only_when_signed_and_all_that_outlives_a_restart()
    {
        Start(Options with { DataFolder = DataFolder });
        Login();
        string replaced = _session;
        Login();
        Assert.Equal(["60 0", "0 1", "10001 1", "60 1", "50 ", "50 "],
            [Upload(2, Event(2)), Upload(1, Event(1)), Upload(1, Event(9)), Upload(0, Event(9)),
             Upload(2, Event(9), secret: "wrong"), Upload(2, Event(9), session: replaced)]);

        Server.Dispose();
        Start(Options with { DataFolder = DataFolder });
        Assert.Equal("0 2", Upload(2, Event(2)));
        Assert.Equal([1, 2], Kept.Select(kept => ((NetworkEvent)kept.Record.Parse()!).TaskID));
        Assert.Equal((2, null), (LastSeq(_session), LastSeq("")));
        Assert.Equal(2, Login().UploadSeq);

        int? LastSeq(string session) =>
            (int?)JsonNode.Parse(Post("get_last_upload_seq", Encoding.ASCII.GetBytes($"SessionID={session}&DeviceID={_device}")))!["UploadSeq"];
    }

    [Fact]
    public void Of_a_damaged_file_the_sound_records_are_kept()
    {
        Login();
        byte[] garbled = Event(2), huge = RecordFile.Encode(RecordType.NetworkEvent, 0, new NetworkEvent { URL = new string('a', 3000) });
        garbled[^1] = 0xFF;
        Assert.Equal("0 1", Upload(1, [.. Event(1), .. garbled, .. huge, .. Event(3), .. Event(4)[..^1]]));
        Assert.Equal([1, 3], Kept.Select(kept => ((NetworkEvent)kept.Record.Parse()!).TaskID));
        Assert.Single(TakeLog(ServerLogLevel.Warning));
    }

    [Fact]
    public void The_oldest_records_and_the_devices_that_never_logged_in_make_room()
    {
        Login();
        string idle = Verify("").DeviceID;
        for (int file = 0; file < 7; file++)
            Upload(file + 1, [.. Enumerable.Range(file * 3000 + 1, 3000).SelectMany(Event)]);
        Assert.Equal(Enumerable.Range(1001, PlatformStore.MostRecords), Kept.Select(kept => ((NetworkEvent)kept.Record.Parse()!).TaskID));

        Server.Game.Transact(() => Enumerable.Range(0, PlatformStore.MostDevices).Select(_ => Server.Game.Get<PlatformStore>().AddDevice()).ToList());
        Assert.Equal((DeviceVerifyResult.Update, DeviceVerifyResult.New), (Verify(_device).VerifyResult, Verify(idle).VerifyResult));
    }

    [Fact]
    public void Tasks_beyond_the_last_finished_go_to_a_session_and_the_built_in_one_stays_on_loopback()
    {
        Assert.Equal($"127.0.0.1:{Server.Port}", Assert.Single(Login().NetworkDetectTaskList).DstList);
        Server.Control.Run("""probe data 127.0.0.1:7 {"SendData":"ping"}""");
        Server.Control.Run("probe dns localhost");
        Assert.Throws<ControlException>(() => Server.Control.Run("probe dns localhost {"));
        Assert.Equal([(2, "ping"), (3, "")], Pull(_session, 1).NetworkDetectTaskList.Select(task => (task.ID, task.SendData)));
        Assert.Empty(Pull(_session, 3).NetworkDetectTaskList);
        Assert.Equal(new PullRsp { Head = new RspHead { Code = 50 } }, Pull("other", 0));

        PullRsp Pull(string session, int finished) =>
            PullRsp.Parser.ParseFrom(Post("pull", new PullReq { DeviceID = _device, SessionID = session, TaskID = finished }.ToByteArray()));
    }

    [Fact]
    public void A_fault_that_names_no_path_is_left_for_the_game()
    {
        Server.Control.Run("drop 1");
        Assert.Equal(0, Login().Head.Code);
    }

    private static byte[] Event(int id) => RecordFile.Encode(RecordType.NetworkEvent, 0, new NetworkEvent { TaskID = id });

    private byte[] Post(string path, byte[] body)
    {
        using HttpResponseMessage response = Http.Send(new(HttpMethod.Post, $"{Server.Address}api/{path}") { Content = new ByteArrayContent(body) });
        Assert.Equal(HttpStatusCode.OK, response.StatusCode);
        using var answer = new MemoryStream();
        response.Content.ReadAsStream().CopyTo(answer);
        return answer.ToArray();
    }

    private VerifyDeviceIDRsp Verify(string id) =>
        VerifyDeviceIDRsp.Parser.ParseFrom(Post("verify_device", new VerifyDeviceIDReq { OSType = OSType.Android, DeviceID = id }.ToByteArray()));

    private LoginRsp Login(Action<LoginReq>? change = null)
    {
        _device = Verify(_device).DeviceID;
        var request = new LoginReq
        {
            AppID = ServerDefaults.PlatformAppId, AppSecret = ServerDefaults.PlatformAppSecret, DeviceID = _device,
            DeviceInfo = new(), AppInfo = new(), RuntimeInfo = new(),
        };
        change?.Invoke(request);
        LoginRsp reply = LoginRsp.Parser.ParseFrom(Post("login", request.ToByteArray()));
        _session = reply.SessionID;
        return reply;
    }

    /// <summary>The answer's code and sequence.</summary>
    private string Upload(int seq, byte[] file, string secret = ServerDefaults.PlatformAppSecret, string? session = null)
    {
        session ??= _session;
        string sum = WFCryptoUtils.MD5EncodeString32($"{ServerDefaults.PlatformAppId}{secret}{session}{_device}{seq}");
        JsonNode reply = JsonNode.Parse(Post($"log_report?SessionID={session}&DeviceID={_device}&UploadSeq={seq}&CheckSum={sum}", file))!;
        return $"{reply["ret_code"]} {reply["seq"]}";
    }
}
