namespace Tidewarden.Client;

/// <summary>One entry of a reward.</summary>
public sealed class RewardDetailData
{
    public string PropertyKey = "";
    public long minNum;

    public long Num => minNum;

    public long maxNum;
    public int SubKey;
    public string SpecialImg = "";
}
