using System.Globalization;
using System.Text;

namespace Quorvel;

/// <summary>The session with the platform service: login, new detection tasks, uploads. No log line holds the secret or the session id.</summary>
internal sealed class NetStatSessionMgr
{
    private const int PauseStepSeconds = 10;
    private const int LongestPauseSeconds = 120;

    private static readonly WFLogger Logger = WFLogger.GetLogger<NetStatSessionMgr>();

    private readonly SharedRequest _login = new(Logger, "[RequestLogin]", "login");
    private readonly SharedRequest _pull = new(Logger, "[Pull]", "pull");
    private readonly SharedRequest _upload = new(Logger, "[UploadLogFile]", "upload");
    private string _sessionID = "";
    private QuorvelCoreConfig? _coreConfig;

    private NetStatSessionMgr() { }

    public static NetStatSessionMgr Instance => WFSingleton.GetInstance(static _ => new NetStatSessionMgr());

    public bool isLoggedIn { get; set; }

    /// <summary>The highest upload that the service has acknowledged.</summary>
    public long uploadedMaxSeq { get; set; }

    public long nextUploadSeq => uploadedMaxSeq + 1;

    /// <summary>Tries until it is logged in or the token is cancelled.</summary>
    public async Task<bool> Login(CancellationToken token)
    {
        for (int pause = 0; !token.IsCancellationRequested && !isLoggedIn; pause = Math.Min(pause + PauseStepSeconds, LongestPauseSeconds))
        {
            if (!await RequestLogin()) await AsyncUtils.Delay(WFTimeUtils.MsOfSeconds(pause), token);
        }

        return isLoggedIn;
    }

    public async Task<bool> RequestLogin()
    {
        Logger.Verbose("[RequestLogin] start");
        if (!isLoggedIn) return await _login.Run(SendLogin);
        Logger.Verbose("[RequestLogin] already logged in");
        return true;
    }

    /// <summary>Hands new detection tasks to the runner. True whenever it is logged in, whatever the service answers.</summary>
    public async Task<bool> Pull() => IsLoggedIn("[Pull]") && await _pull.Run(SendPull);

    /// <summary>True when the service has the file.</summary>
    public async Task<bool> UploadLogFile(string logFilePath) =>
        IsLoggedIn("[UploadLogFile]") && await _upload.Run(() => SendUpload(logFilePath), logFilePath);

    /// <summary>Raises <see cref="uploadedMaxSeq"/> to what the service says it has.</summary>
    public void GetLastSeq()
    {
        if (isLoggedIn) AsyncUtils.RunAsync(SendGetLastSeq);
    }

    private static string Pairs(params (string Key, string Value)[] pairs) =>
        string.Join('&', pairs.Select(pair => $"{pair.Key}={Uri.EscapeDataString(pair.Value)}"));

    private static QuorvelCoreConfig LoadConfig()
    {
        QuorvelCoreConfig? config = QuorvelCoreConfig.Load();
        Logger.Debug($"loaded config:{config}");
        if (config is null) Logger.Error("QuorvelCoreConfig not found!");
        return config ?? QuorvelCoreConfig.Fallback;
    }

    private bool IsLoggedIn(string tag)
    {
        if (!isLoggedIn) Logger.Verbose($"{tag} not logged in");
        return isLoggedIn;
    }

    private async Task<bool> SendLogin()
    {
        Logger.Verbose("[RequestLogin] send login request...");
        if (!AsyncUtils.IsInMainThread())
        {
            await Awaiters.WaitForMainThread;
            Logger.Verbose("now in main thread");
        }

        _coreConfig ??= LoadConfig();
        var request = new LoginReq
        {
            AppID = _coreConfig.appId,
            DeviceID = await WFDeviceInfo.DeviceID,
            DeviceInfo = await DeviceInfoCollector.GetDeviceInfo(),
            AppInfo = await DeviceInfoCollector.GetAppInfo(),
            RuntimeInfo = await DeviceInfoCollector.GetRuntimeInfo(),
            TaskID = await DetectTaskRunner.GetMaxCompletedTaskID(),
        };

        // The first encoding and decoding have much to compile, which would cost the splash some frames.
        await Awaiters.WaitForBackgroundThread;
        Logger.Debug($"[RequestLogin] loginReq data: {request}");
        request.AppSecret = _coreConfig.appSecret;
        Logger.Debug("[RequestLogin] Request sent.");
        HttpReply? response = await HttpCall.ToService("/login", WFProtoUtils.EncodeMessage(request)).Send();
        Logger.Guard(response, OnLoginRequestFinished, WFLogLevel.WARN);
        return isLoggedIn;
    }

    private void OnLoginRequestFinished(HttpReply? response)
    {
        if (response is not { IsSuccess: true, Body.Length: > 0 })
        {
            if (response is not null) Logger.Debug($"{response}");
            return;
        }

        Logger.Verbose($"[RequestLogin] response length: {response.Body.Length}");
        LoginRsp reply = WFProtoUtils.DecodeMessage(LoginRsp.Parser, response.Body);
        Logger.Debug($"[RequestLogin] response decoded: {new LoginRsp(reply) { SessionID = "" }}");
        if (reply.Head is not { Code: 0 }) return;

        _sessionID = reply.SessionID;
        uploadedMaxSeq = reply.UploadSeq;
        isLoggedIn = true;
        NetStatConfig.Take(reply.Cfg ?? throw new InvalidDataException("The login reply has no Cfg."));
        DetectTaskRunner.AddDetectTasks(reply.NetworkDetectTaskList);
        WFTimeUtils.UpdateServerTime(reply.SvrTimeStamp);
    }

    private async Task<bool> SendPull()
    {
        var request = new PullReq { DeviceID = await WFDeviceInfo.DeviceID, TaskID = await DetectTaskRunner.GetMaxCompletedTaskID() };
        Logger.Debug($"[Pull] request data:{request}");
        request.SessionID = _sessionID;
        HttpReply? response = await HttpCall.ToService("/pull", WFProtoUtils.EncodeMessage(request)).Send();
        Logger.Guard(response, OnPullFinished, WFLogLevel.WARN);
        return true;
    }

    private static void OnPullFinished(HttpReply? response)
    {
        Logger.Debug($"{response}");
        if (response is not { IsSuccess: true, Body.Length: > 0 }) return;
        Logger.Verbose($"[Pull] response length: {response.Body.Length}");
        PullRsp reply = WFProtoUtils.DecodeMessage(PullRsp.Parser, response.Body);
        Logger.Debug($"[Pull] response decoded: {reply}");
        if (reply.Head is { Code: 0 }) DetectTaskRunner.AddDetectTasks(reply.NetworkDetectTaskList);
    }

    private async Task<bool> SendUpload(string path)
    {
        Logger.Debug("[UploadLogFile] send upload request...");
        string deviceID = await WFDeviceInfo.DeviceID, seq = nextUploadSeq.ToString(CultureInfo.InvariantCulture);
        QuorvelCoreConfig config = _coreConfig ?? QuorvelCoreConfig.Fallback;
        string checkSum = WFCryptoUtils.MD5EncodeString32(config.appId + config.appSecret + _sessionID + deviceID + seq);
        string query = Pairs(("SessionID", _sessionID), ("DeviceID", deviceID), ("UploadSeq", seq), ("CheckSum", checkSum));
        Logger.Debug($"requesting -> {QuorvelContext.CGI_ROOT}/log_report");

        HttpCall call = HttpCall.ToService($"/log_report?{query}", File.ReadAllBytes(path));
        call.Timeout = TimeSpan.FromMinutes(5);
        call.Headers["Content-Type"] = "application/octet-stream";
        return OnUploadFinished(await call.Send());
    }

    private bool OnUploadFinished(HttpReply? response)
    {
        Logger.Verbose($"[UploadLogFile] response:{response}");
        if (response is not { IsSuccess: true }) return false;
        Logger.Debug($"[UploadLogFile] response data:{response.Text}");
        var reply = new JsonFields(response.Text);
        if (reply.Number("ret_code") is not ((double)ERR_CODE.None or (double)ERR_CODE.LogAlreadyReported)) return false;
        if (reply.Number("seq") is { } seq) uploadedMaxSeq = (long)seq;
        return true;
    }

    private async Task SendGetLastSeq()
    {
        string form = Pairs(("SessionID", _sessionID), ("DeviceID", await WFDeviceInfo.DeviceID));
        HttpCall call = HttpCall.ToService("/get_last_upload_seq", Encoding.ASCII.GetBytes(form));
        call.Headers["Content-Type"] = "application/x-www-form-urlencoded";
        OnGetLastUploadSeqFinished(await call.Send());
    }

    private void OnGetLastUploadSeqFinished(HttpReply? response)
    {
        if (response is not { IsSuccess: true }) return;
        Logger.Debug($"[GetLastUploadSeq] response:{response.Text}");
        if (new JsonFields(response.Text).Number("UploadSeq") is { } seq)
            uploadedMaxSeq = Math.Max(uploadedMaxSeq, (long)seq);
    }
}
