namespace Tidewarden.Client;

/// <summary>The languages that a bridge knows better than the engine does.</summary>
public enum SystemLanguage { Unknown, Indonesian }

/// <summary>What is asked of the device in the same way on every platform. Off the two phones only the device's id is there.</summary>
public static class NativeInterface
{
    private static string _deviceUniqueIdentifier = "";

    static NativeInterface() => World.Resetting += () => _deviceUniqueIdentifier = "";

    /// <summary>Made once for a data folder. The server knows a guest by it, so it is a secret.</summary>
    public static string deviceUniqueIdentifier
    {
        get
        {
            if (_deviceUniqueIdentifier == "") _deviceUniqueIdentifier = ReadOrMakeId();
            return _deviceUniqueIdentifier;
        }
    }

    public static void RegisterNotify()
    {
        if (Utils.IsAndroid) AndroidNative.RegisterNotify($"{Global.userData.uid}");
        else if (Utils.IsIPhone) IOSNative.RegisterNotifyOnLogin();
    }

    public static void DisposePush() => AndroidNative.DisposePush();

    public static SystemLanguage GetSystemLanguage() => AndroidNative.GetSystemLanguage();

    public static void VibrateShort() => Vibrate(AndroidNative.VibrateType.Short, IOSNative.VibrateType.Short);

    public static void VibrateMiddle() => Vibrate(AndroidNative.VibrateType.Middle, IOSNative.VibrateType.Middle);

    public static void VibrateLong() => Vibrate(AndroidNative.VibrateType.Long, IOSNative.VibrateType.Long);

    /// <summary>A routine for the caller to run.</summary>
    public static IEnumerator? VibrateShortTwice() =>
        Utils.IsAndroid ? AndroidNative.VibrateShortTwice()
        : Utils.IsIPhone ? IOSNative.VibrateShortTwice()
        : null;

    private static void Vibrate(AndroidNative.VibrateType onAndroid, IOSNative.VibrateType onIPhone)
    {
        if (Utils.IsAndroid) AndroidNative.Vibrate(onAndroid);
        else IOSNative.Vibrate(onIPhone);
    }

    private static string ReadOrMakeId()
    {
        try
        {
            PlayerKeys.Open();
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Debug.LogError("The player's keys cannot be kept: " + problem.Message);
        }

        string id = Prefs.GetString(PrefsKeys.DeviceUniqueIdentifierKey);
        Redactor.Hide(id);
        Debug.Log("[deviceUniqueIdentifier] ", id);
        return id;
    }
}
