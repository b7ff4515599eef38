namespace Tidewarden.Client;

public enum InterstitialStep
{
    MatchCondition = 1,
    StartRequest = 2,
    TiggerEvent = 3,
    ShowVideo = 4,
    CloseVideo = 5,
    RequestSuccess = 6,
    ShowComplete = 7,
}

/// <summary>The record of one step of an interstitial.</summary>
/// <param name="groupId">The player's group; -1 for none.</param>
/// <param name="sceneType">An <see cref="AdSceneName"/>, or whatever else asked for it.</param>
public sealed class AdvertisingInterstitialReportData(int groupId, InterstitialStep step, string sceneType, string channelName, string income)
    : ReportDataBase(TableName)
{
    public const string TableName = "t_advert_screen";

    public override string FormatContent() => Join(Global.userData.uid, groupId, step, ShareTypeOf(sceneType), channelName, income);

    private static ShareType ShareTypeOf(string scene) => scene switch
    {
        AdSceneName.Island => ShareType.SceneIsland,
        AdSceneName.GuardCard => ShareType.SceneGuardCard,
        AdSceneName.Map => ShareType.SceneMap,
        AdSceneName.Mine => ShareType.SceneMine,
        AdSceneName.Pet => ShareType.ScenePet,
        AdSceneName.Union => ShareType.SceneUnion,
        _ => ShareType.None,
    };
}
