namespace Tidewarden.Client;

public enum GameStatus { Login, Loading, Playing }

/// <summary>Who publishes the build.</summary>
public enum Platform { Corvane, Zarir, Tencent }

/// <summary>What all features share: the signed-in player's records, the servers' addresses, the cameras and the scene's roots.</summary>
public static class Global
{
    /// <summary>Height of the sea's surface in the island scene.</summary>
    public const float seaPlaneY = -7.4844f;
    public const string SymVersion = RequestSignature.Version;

    private static string s_shareCgi = "";
    private static GameCamera? s_camera;
    private static GameCanvas? s_canvas;
    private static Camera? s_uiCamera;
    private static Camera? s_uiEffectCamera;
    private static Camera? s_aboveUICamera;
    private static Node? s_mainScene;
    private static GlobalAssets? s_assets;

    static Global() => World.Resetting += ResetAll;

    // Of one login: Reset drops them.
    public static UserData userData { get; set; } = new();
    public static WheelData wheelData { get; set; } = new();
    public static IslandData islandData { get; set; } = new();
    public static TotalIslandConfig islandConfigs { get; set; } = new();
    public static Island? selfIsland { get; set; }
    public static Island? friendIsland { get; set; }
    public static Island[]? stealIslands { get; set; }
    public static GameStatus gameStatus { get; set; }
    public static int loginType { get; set; } = LoginType.None;

    // Kept from one login to the next.
    public static TencentUserData tencentUserData { get; private set; } = new();
    public static WheelConfigObject wheelConfigs { get; set; } = new();
    public static MiniShieldData miniShieldData { get; set; } = new();
    public static PhotoHeadData currentFriendsHeadData { get; set; } = new();
    public static Island? attackIsland { get; set; }
    public static StealController? stealController { get; set; }
    public static MainSceneStaticAssets? mainSceneStaticAssets { get; set; }
    public static int MaxEnergy { get; set; }
    public static string BindEmail { get; set; } = "";
    public static bool IsHideShareEntry { get; set; }
    public static bool GuestOpenWanted { get; set; } = true;
    public static Platform platform { get; set; }

    // From the version check.
    /// <summary>The game server's base address; a request's path is appended to it.</summary>
    public static string CgiBaseUrl { get; set; } = "";

    /// <summary>The content host's root for archives and pictures.</summary>
    public static string CdnUrl { get; set; } = "";

    /// <summary>The content host's root for tables.</summary>
    public static string ConfigCdnUrl { get; set; } = "";
    public static string UpdateUrl { get; set; } = "";
    public static string CommentUrl { get; set; } = "";

    /// <summary>A store is reviewing this version: payments, bonus panels and some entrances are hidden.</summary>
    public static bool IsAppVerify { get; set; }
    public static int FbRewardTipsOnLoginButton { get; set; }
    public static bool ShowFbRewardTips { get; set; }
    public static bool IsEnableSymCrypt { get; set; } = true;

    /// <summary>The share address. Set it to a base address; an empty one is ignored.</summary>
    public static string ShareCgi
    {
        get
        {
            if (s_shareCgi == "") ShareCgi = CgiBaseUrl;
            return s_shareCgi;
        }
        set
        {
            if (!string.IsNullOrEmpty(value)) s_shareCgi = value + "fbShare/show";
        }
    }

    /// <summary>The built-in key: encrypts the login request and signs all requests.</summary>
    public static string SymKey => GameSettings.Instance.SymKey;
    public static string Version => Utils.IsIPhone ? IOSNative.GetVersion() : GameSettings.Instance.Version;
    public static string FullVersion => $"{Version}.{GameSettings.Instance.versionCode}";
    public static bool IsCorvanePlatform => platform == Platform.Corvane;
    public static bool IsInternationalVersion => IsCorvanePlatform;
    public static bool IsGuest => LoginPlatformManager.Instance.CurrentLoginPlatform?.IsGuest ?? false;
    public static bool IsFackbook => loginType == LoginType.Facebook;

    public static GlobalAssets Assets => s_assets ??= new GlobalAssets();

    /// <summary>The root of all that stands in the 3D scene; made anew when it went with its scene.</summary>
    public static Node MainScene => s_mainScene = s_mainScene.Alive() ?? new Node("Main Scene");

    public static GameCamera? Camera
    {
        get => Cached(ref s_camera, "Camera");
        set => s_camera = value;
    }

    public static GameCanvas? Canvas
    {
        get => Cached(ref s_canvas, "GameCanvas");
        set => s_canvas = value;
    }

    public static Camera? UiCamera
    {
        get => Cached(ref s_uiCamera, "GameCanvas/UI Camera");
        set => s_uiCamera = value;
    }

    public static Camera? UiEffectCamera
    {
        get => Cached(ref s_uiEffectCamera, "GameCanvas/UI Effect Camera");
        set => s_uiEffectCamera = value;
    }

    public static Camera? AboveUICamera
    {
        get => Cached(ref s_aboveUICamera, "GameCanvas/Above UI Camera");
        set => s_aboveUICamera = value;
    }

    /// <summary>On the game camera's node; null while there is no camera.</summary>
    public static TouchGestures? Touch => Camera?.Node.EnsureComponent<TouchGestures>();

    /// <summary>The built-in head picture of a number that counts from 1 and wraps; null until the pictures are loaded.</summary>
    public static Sprite? GetHead(int head) => Wrapped(Assets.heads, head - 1);

    public static Sprite? GetUnionFlag(int flag) => Wrapped(Assets.unionFlags, flag);

    /// <summary>Forgets the last login. Addresses, the version check's flags and the wheel's tables stay.</summary>
    public static void Reset()
    {
        userData = new();
        wheelData = new();
        islandData = new();
        islandConfigs = new();
        loginType = LoginType.None;
        gameStatus = GameStatus.Login;
        selfIsland = friendIsland = null;
        stealIslands = null;
        s_camera = null;
        s_canvas = null;
    }

    private static void ResetAll()
    {
        Reset();
        tencentUserData = new();
        wheelConfigs = new();
        miniShieldData = new();
        currentFriendsHeadData = new();
        attackIsland = null;
        stealController = null;
        mainSceneStaticAssets = null;
        platform = Platform.Corvane;
        MaxEnergy = FbRewardTipsOnLoginButton = 0;
        BindEmail = CgiBaseUrl = CdnUrl = ConfigCdnUrl = UpdateUrl = CommentUrl = s_shareCgi = "";
        IsHideShareEntry = IsAppVerify = ShowFbRewardTips = false;
        GuestOpenWanted = IsEnableSymCrypt = true;
        s_mainScene = null;
        s_assets = null;
    }

    private static Sprite? Wrapped(Sprite[] pictures, int index) =>
        pictures.Length == 0 ? null : pictures[Math.Max(0, index) % pictures.Length];

    private static T? Cached<T>(ref T? cache, string path) where T : Component => cache = cache.Alive() ?? World.Find(path)?.Get<T>();
}
