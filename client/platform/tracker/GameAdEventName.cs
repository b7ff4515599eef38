namespace Tidewarden.Client;

/// <summary>The names of the events that attribution and analytics are told.</summary>
public static class GameAdEventName
{
    // A new player's way into the game, in its order.
    public const string Track_Launch = "1_LaunchV2";
    public const string Track_LoginScene = "2_LoginSceneV2";
    public const string Track_CheckUpdate = "3_CheckUpdateV2";
    public const string Track_CheckUpdateEnd = "3_CheckUpdateOKV2";
    public const string Track_ShowLoginButton = "4_ShowLoginButtonsV2";
    public const string Track_LoginButtonClick = "4_ClickLoginButtonV2";
    public const string Track_PlatformLogin = "5_PlatformLoginV2";
    public const string Track_PlatformLoginOk = "5_PlatformLoginOKV2";
    public const string Track_StartLogin = "6_LoginStartV2";
    public const string Track_LoginSend = "6_LoginStart_SendV2";
    public const string Track_LoginTimeOut = "6_LoginTimeoutV2";
    public const string Track_LoginSysErr = "6_LoginSysErrV2";
    public const string Track_LoginOk = "7_LoginOkV2";
    public const string Track_GameLoadingPhase0 = "8_LoadingPhase0V2";
    public const string Track_GameLoadingPhase1 = "8_LoadingPhase1V2";
    public const string Track_GameLoadingPhase2 = "8_LoadingPhase2V2";
    public const string Track_GameLoadingPhase3 = "8_LoadingPhase3V2";
    public const string Track_GameLoadingPhase4 = "8_LoadingPhase4V2";
    public const string Track_MainScene = "9_MainSceneV2";

    public const string CompletedRegistration = "CompletedRegistration";
    public const string Login = "Login";
    public const string StartedTutorial = "StartedTutorial";
    public const string CompletedTutorial = "CompletedTutorial";
    public const string AchievedLevel = "AchievedLevel";
    public const string UnlockedAchievement = "UnlockedAchievement";
    public const string Invite = "Invite";
    public const string Request = "Request";
    public const string JoinedGroup = "JoinedGroup";
    public const string PayFailed = "PayFailed";
    public const string Messenger = "Messenger";
    public const string SystemShare = "SystemShare";
    public const string D2Retention = "D2Retention";
    public const string D7Retention = "D7Retention";
    public const string OpenStoreUI = "OpenStoreUI";
    public const string ConnectToFB = "ConnectToFB";
    public const string SecondStart = "SecondStart";
    public const string RewardedAdFinish = "RewardedAdFinish";
    public const string RewardedAdFinish_UserCount = "RewardedAdFinish_UserCount";
    public const string InterstitialAdFinish = "InterstitialAdFinish";
    public const string InterstitialAdFinish_UserCount = "InterstitialAdFinish_UserCount";
    public const string Retention = "Retention";
    public const string GainStar = "GainStar";
    public const string Attack = "Attack";
    public const string UpgradeMine = "UpgradeMine";
    public const string UsePet = "UsePet";
    public const string SendChat = "SendChat";
    public const string SendEnergy = "SendEnergy";
    public const string OpenGuardCardUI = "OpenGuardCardUI";
    public const string CheckMap = "CheckMap";
    public const string CompleteGuardCard = "CompleteGuardCard";
    public const string CustomIAP = "CustomIAP";
    public const string BuyGuardCardBox = "BuyGuardCardBox";

    /// <summary>A prefix; the number of the island follows.</summary>
    public const string PassIsland = "PassIsland_";
}
