namespace Tidewarden.Client;

/// <summary>One stage of an event's progress: what it takes, and what it gives.</summary>
public class RewardTargetData
{
    public RewardData reward = new();

    public int Value { get; set; }

    public static int SortByValue(RewardTargetData a, RewardTargetData b) => a.Value.CompareTo(b.Value);
}
