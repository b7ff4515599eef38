namespace Tidewarden.Client;

/// <summary>A reward in the pass's windows. One that can be claimed jumps, and lets the touch through to the button behind it.</summary>
public sealed class UIPassRewardItem : Component
{
    private const string Jumping = "Reward_Idle", Still = "Reward_NotJump";

    [Bound] private RewardPreviewItem _rewardItem = null!;
    [Bound] private Animator _anim = null!;

    /// <summary>Shows the entries in order. Missing items are made, and the rest is hidden.</summary>
    public static void Fill(
        List<UIPassRewardItem> items, Template template, Node parent, IReadOnlyList<RewardDetailData> entries, bool canShowDetail) =>
        items.Fill(entries, () => template.Instantiate<UIPassRewardItem>(parent), (item, entry) => item.SetData(entry, canShowDetail));

    public void SetData(RewardDetailData? entry, bool canShowRewardDetail)
    {
        if (entry is null) return;
        _rewardItem.SetItem(entry);
        SetIconRaycastStatus(canShowRewardDetail);
    }

    public void PlayIdle(bool jump, bool canShowRewardDetail)
    {
        if (!Node.Active) return;
        _anim.Play(jump ? Jumping : Still);
        SetIconRaycastStatus(canShowRewardDetail);
    }

    // Only the icon of a box has something to tell.
    public void SetIconRaycastStatus(bool canShowRewardDetail)
    {
        bool isBox = _rewardItem.Data?.PropertyKey == PropertyNames.LuckyBox;
        _rewardItem.Node.GetBelow<Button>()?.Node.Get<Image>()?.CatchesPointer = canShowRewardDetail && isBox;
    }
}
