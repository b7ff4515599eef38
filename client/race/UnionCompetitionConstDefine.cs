namespace Tidewarden.Client;

public static class UnionCompetitionConstDefine
{
    public const string SceneAssetPath = "UnionCompetition/UnionCompetition";
    public const string MainUIAssetPath = "UnionCompetition/UIUnionCompetition";
    public const string EndEffectPath = "UnionCompetition/UnionCompetitionEndEffect";
}

public static class UnionCompetitionUtil
{
    public static bool IsMeCaptain(UnionCompetitionModelTeam? teamModel) =>
        teamModel is not null && teamModel.CaptainModel.GetCaptainUid() == Global.userData.uid;

    /// <summary>Whole seconds, rounded up, as a countdown shows them.</summary>
    public static int SecondsUp(long milliseconds) => (int)((milliseconds + 999) / 1000);
}
