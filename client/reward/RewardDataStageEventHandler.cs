namespace Tidewarden.Client;

/// <summary>What happens to a property while a reward is shown: one action of each kind for a key, the latest.</summary>
public sealed class RewardDataStageEventHandler : PlainSingleton<RewardDataStageEventHandler>
{
    public sealed record ResumeAction(Action<long> Action, long TargetValue);

    private readonly Dictionary<string, Action<RewardDetailData>> _displayActions = [];
    private readonly Dictionary<string, ResumeAction> _resumeActions = [];

    public void RegisterRewardDisplayActionDict(string key, Action<RewardDetailData> action) => _displayActions[key] = action;

    public void RegisterResumePropValueActionDict(string key, ResumeAction action) => _resumeActions[key] = action;

    /// <summary>The entry's items have reached their counter.</summary>
    public void OnRewardDisplay(RewardDetailData reward) => _displayActions.GetValueOrDefault(reward.PropertyKey)?.Invoke(reward);

    /// <summary>The display has ended: writes the values that were parked during it.</summary>
    public void ResumeCachePropValue()
    {
        ResumeAction[] parked = [.. _resumeActions.Values];
        _resumeActions.Clear();
        foreach (ResumeAction resume in parked) resume.Action(resume.TargetValue);
    }
}
