using static Tidewarden.Client.GameAdEventName;

namespace Tidewarden.Client;

/// <summary>Which events each product tracks. No service has issued their tokens, so they are made up from the names.</summary>
internal static class AttributionTokens
{
    private const string MainApp = "q7m2xk9v4tbw", VariantApp = "h3pz8rn6cd1y";

    private static readonly string[] EventsOfBoth =
    [
        CompletedRegistration, AchievedLevel, StartedTutorial, CompletedTutorial, Invite, Request, JoinedGroup, Messenger, D2Retention, D7Retention,
    ];

    private static readonly string[] EventsOfMainApp =
    [
        Track_Launch, Track_LoginScene, Track_CheckUpdate, Track_CheckUpdateEnd, Track_ShowLoginButton, Track_LoginButtonClick,
        Track_PlatformLogin, Track_PlatformLoginOk, Track_StartLogin, Track_LoginSend, Track_LoginTimeOut, Track_LoginSysErr, Track_LoginOk,
        Track_GameLoadingPhase0, Track_GameLoadingPhase1, Track_GameLoadingPhase2, Track_GameLoadingPhase3, Track_GameLoadingPhase4,
        Track_MainScene, Login, SystemShare, OpenStoreUI, ConnectToFB, SecondStart, RewardedAdFinish, RewardedAdFinish_UserCount,
        InterstitialAdFinish, InterstitialAdFinish_UserCount,
    ];

    /// <summary>Both are empty in a build of another publisher.</summary>
    public static (string AppToken, Dictionary<string, string> EventTokens) OfThisBuild() =>
        !Global.IsCorvanePlatform ? ("", [])
        : GameSettings.Instance.IsBrackenhold ? Table(VariantApp, EventsOfBoth, islands: 4)
        : Table(MainApp, [.. EventsOfBoth, .. EventsOfMainApp], islands: 10);

    private static (string, Dictionary<string, string>) Table(string app, string[] events, int islands)
    {
        IEnumerable<string> names = events.Concat(Enumerable.Range(1, islands).Select(island => PassIsland + island));
        return (app, names.ToDictionary(name => name, name => Utils.StringToMD5(app + name)[..6]));
    }
}
