using pb;

namespace Tidewarden.Client;

/// <summary>What one card of the invite window shows.</summary>
/// <param name="Stage">From 1.</param>
/// <param name="PlayerData">The friend who has filled the stage; null for none.</param>
public sealed record EarningInviteCheckItemInfo(int Stage, PlayerBaseData? PlayerData, bool IsRewarded, RewardDetailData? InviteRewardData);

/// <summary>What inviting pays: so much for each of the first invitations, and a stage for each friend who follows.</summary>
public sealed class EarningOnlineInvite
{
    public const int StageCount = 7;

    public int MaxDialogueRewardTimes { get; private set; }
    public int MaxShareAllRewardTimes { get; private set; }
    public int DialogueSharedTimes { get; private set; }
    public int ShareAllSharedTimes { get; private set; }
    public RewardDetailData DialogueReward { get; private set; } = new();
    public RewardDetailData ShareAllReward { get; private set; } = new();

    /// <summary>Empty until the table has come.</summary>
    public List<StageReward> InviteStageRewards { get; } = [];

    /// <summary>The stages that a friend has filled.</summary>
    public Dictionary<int, EarningInviteCheckItemInfo> InviteUserDict { get; } = [];

    /// <summary>How many stages pay, of all that friends may fill.</summary>
    public int InviteSuccLimit { get; private set; }
    public int InviteSuccTimes { get; private set; }

    /// <summary>A friend has filled a stage whose reward was not taken.</summary>
    public bool HasSuccessReward { get; private set; }

    public bool CanGetFbShareReward() => DialogueSharedTimes < MaxDialogueRewardTimes;

    public bool CanGetMessengerShareReward() => ShareAllSharedTimes < MaxShareAllRewardTimes;

    public void SetBaseCfgs(EarningOnlineBaseConfig? row)
    {
        if (row is null) return;
        MaxDialogueRewardTimes = row.FbSendNum;
        MaxShareAllRewardTimes = row.MsSendNum;
        InviteSuccLimit = row.SuccessRewardNum;
        DialogueReward = Tokens(row.FbRewardCoin);
        ShareAllReward = Tokens(row.MsSendCoin);
    }

    /// <summary>A table with another number of rows is left alone.</summary>
    public void SetStageCfg(EarningOnlineStageRewardConfigAry table)
    {
        if (table.Ary.Count != StageCount) return;
        InviteStageRewards.Clear();
        InviteStageRewards.AddRange(table.Ary.Select(row => new StageReward(row.Stage, Tokens(row.InviteSuccess))));
    }

    public void SetBaseInfo(EarningOnlineRewardedInfo? info)
    {
        info ??= new EarningOnlineRewardedInfo();
        DialogueSharedTimes = info.FBSendNum;
        ShareAllSharedTimes = info.MsSendNum;
        InviteSuccTimes = info.SuccessRewardNum;
        InviteUserDict.Clear();
        HasSuccessReward = false;
        foreach (EarningOnlineInviteInfo invited in info.Invites)
        {
            if (invited.Stage > InviteStageRewards.Count) break;
            if (invited.Stage < 1) continue;
            var friend = new PlayerBaseData(invited.UserInfo ?? new userInfoBasic());
            InviteUserDict[invited.Stage] = new EarningInviteCheckItemInfo(invited.Stage, friend, invited.IsReward, RewardOf(invited.Stage));
            HasSuccessReward |= !invited.IsReward;
        }
    }

    public EarningInviteCheckItemInfo GetInfoData(int stage)
    {
        RewardDetailData? reward = RewardOf(stage);
        if (reward is not null && InviteUserDict.TryGetValue(stage, out EarningInviteCheckItemInfo? filled)) return filled;
        return new EarningInviteCheckItemInfo(stage, null, IsRewarded: false, reward);
    }

    private static RewardDetailData Tokens(long amount) => new(PropertyNames.THBCoin, amount, amount);

    private RewardDetailData? RewardOf(int stage) => InviteStageRewards.ElementAtOrDefault(stage - 1)?.InviteRewardData;

    public sealed record StageReward(int StageIndex, RewardDetailData InviteRewardData);
}
