using System.Globalization;

namespace Quorvel;

/// <summary>Sends the device's fingerprint to the platform service, which answers with the id to use.</summary>
internal static class DeviceVerification
{
    private const int PauseStepSeconds = 10;

    private static readonly WFLogger s_logger = WFLogger.GetLogger(nameof(WFDeviceInfo));

    /// <summary>On the main thread. The cached id only goes along as a hint: the service is asked at every start.</summary>
    public static async Task<string> GetDeviceIDForAndroid()
    {
        IQuorvelCoreNative native = QuorvelCoreNative.Instance;
        var request = new VerifyDeviceIDReq
        {
            DeviceID = native.GetCachedDeviceId() ?? "",
            OSType = OSType.Android,
            OSVersion = (await WFDeviceInfo.AndroidSDKInt).ToString(CultureInfo.InvariantCulture),
            AndroidParam = Identify(native),
        };
        s_logger.Debug($"request: {request}");
        string id = await RequestVerifiedDeviceID(request);
        if (id != "") await AsyncUtils.OnMainThread(() => native.SetCachedDeviceId(id));
        return id;
    }

    private static AndroidParamType Identify(IQuorvelCoreNative native)
    {
        string? adInfo = native.GetAdverticingIdInfo();
        s_logger.Debug($"adInfo: {adInfo}");
        string attributionId = AttributionId("the SDK", () => QuorvelRuntime.Host.Facts.AttributionId);
        if (attributionId == "") attributionId = AttributionId("the native bridge", native.GetAttributionId);
        string? hardwareInfo = native.GetHardwareInfo();
        s_logger.Debug($"hardware info: {hardwareInfo}");

        var hardware = new JsonFields(hardwareInfo);
        return new AndroidParamType
        {
            GAID = new JsonFields(adInfo).Text("advertisingId"),
            ADID = attributionId,
            AndroidID = hardware.Text("androidId"),
            BuildSerial = hardware.Text("SERIAL"),
            FingerPrint = new DeviceFingerPrint
            {
                Board = hardware.Text("BOARD"),
                Brand = hardware.Text("BRAND"),
                Device = hardware.Text("DEVICE"),
                Display = hardware.Text("DISPLAY"),
                Hardware = hardware.Text("HARDWARE"),
                Manufacturer = hardware.Text("MANUFACTURER"),
                Model = hardware.Text("MODEL"),
                Product = hardware.Text("PRODUCT"),
            },
        };
    }

    private static string AttributionId(string source, Func<string?> ask)
    {
        s_logger.Debug($"asking {source} for the attribution id");
        string id = ask() ?? "";
        s_logger.Debug($"attribution id: {id}");
        return id;
    }

    private static async Task<string> RequestVerifiedDeviceID(VerifyDeviceIDReq request)
    {
        await Awaiters.WaitForBackgroundThread;
        byte[] data = WFProtoUtils.EncodeMessage(request);
        for (long pause = PauseStepSeconds; ; pause += PauseStepSeconds)
        {
            if (await TryVerify(data) is { } id) return id;
            await AsyncUtils.Delay(WFTimeUtils.MsOfSeconds(pause));
        }
    }

    private static async Task<string?> TryVerify(byte[] data)
    {
        HttpReply? response = await HttpCall.ToService("/verify_device", data).Send();
        s_logger.Verbose($"response:{response}");
        if (response is not { IsSuccess: true, Body.Length: > 0 })
        {
            if (response is not null) s_logger.Debug($"{response}");
            return null;
        }

        try
        {
            s_logger.Verbose($"response length: {response.Body.Length}");
            VerifyDeviceIDRsp reply = WFProtoUtils.DecodeMessage(VerifyDeviceIDRsp.Parser, response.Body);
            s_logger.Debug($"Request Finished! received: {reply}");
            return reply.VerifyResult is DeviceVerifyResult.New or DeviceVerifyResult.Update ? reply.DeviceID : null;
        }
        catch (IOException unreadable)
        {
            s_logger.Warn(unreadable);
            return null;
        }
    }
}
