using pb;

namespace Tidewarden.Client;

/// <summary>One level of the season's ladder.</summary>
public sealed class PassLevelData(PassRewardGroup group)
{
    /// <summary>From 1; what the player reads is one less.</summary>
    public int ID { get; } = (int)group.Id;

    /// <summary>Medals from the level before.</summary>
    public long NeedExp { get; } = group.NeedMedal;

    public bool GotFreeReward { get; private set; } = group.FreeReceive == 1;
    public bool GotPassReward { get; private set; } = group.PayReceive == 1;
    public bool IsBigReward { get; } = group.BigPrize == 1;

    /// <summary>After its free reward the pass is offered.</summary>
    public bool IsNeedPopup { get; } = group.PopUp == 1;

    public RewardDisplayInfo FreeRewardData { get; } = GetRewardDisplayInfo(group.Rewards?.Free);
    public RewardDisplayInfo PassRewardData { get; } = GetRewardDisplayInfo(group.Rewards?.Pay);

    public void SetGotReward(bool isFree)
    {
        if (isFree) GotFreeReward = true;
        else GotPassReward = true;
    }

    // Only a preview: built from the message itself it would count as something that the player has got.
    private static RewardDisplayInfo GetRewardDisplayInfo(IEnumerable<CommonRewardItem>? items) => new() { commonRewardData = new RewardData(items) };
}
