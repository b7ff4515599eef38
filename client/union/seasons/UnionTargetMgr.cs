namespace Tidewarden.Client;

/// <summary>The score that a union collects towards its target.</summary>
public sealed class UnionTargetMgr : PlainSingleton<UnionTargetMgr>
{
    // The spin that earned the score is still being shown.
    private const float ScoreDelay = 2;

    public int Score { get; set; }

    /// <summary>What each result of the wheel scores. Nothing, so far.</summary>
    public IReadOnlyDictionary<string, long> DictWheelScoreConfig { get; } = new Dictionary<string, long>();

    [Push("familyTreeScore")]
    private static IEnumerator FreshFamilyTreeScore(JsonObject push)
    {
        int score = push.GetInt("message", Instance.Score);
        yield return Wait.Seconds(ScoreDelay);
        Instance.Score = score;
    }
}
