namespace Tidewarden.Client;

/// <summary>The deeds that share a line of the window.</summary>
/// <param name="WheelType">Names the line's icon: a sector's type, or a pet.</param>
public sealed record WheelEventScoreItemConfig(string WheelType, IReadOnlyList<WheelEventScoreItemConfig.ScoreItem> itemList)
{
    /// <param name="Score">At a bet of 1.</param>
    public sealed record ScoreItem(int Id, int Score)
    {
        /// <summary>The deed's event, one of <see cref="StatisticNames"/>; empty for an unknown id.</summary>
        public string EventType { get; } = (WheelEventScoreID)Id switch
        {
            WheelEventScoreID.Destiny => StatisticNames.WheelDestiny,
            WheelEventScoreID.None => "",
            var known when Enum.IsDefined(known) => known.ToString(),
            _ => "",
        };
    }
}
