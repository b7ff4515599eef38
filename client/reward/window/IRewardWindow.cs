namespace Tidewarden.Client;

/// <summary>A window that shows a reward, and closes by itself when that has flown to the counters.</summary>
internal interface IRewardWindow
{
    /// <summary>The reward is on its way, and the page can be seen again.</summary>
    bool IsTaken { get; }
}
