namespace Tidewarden.Client;

/// <summary>What flies for an entry, and how many of it.</summary>
internal sealed class PropertyHandler(RewardDetailData reward)
{
    public const int UsualFlyNum = 45;
    private const int FewFlyNum = 15;

    public RewardDetailData Reward => reward;

    public string PrefPath => $"GainReward/rewardPref_{reward.PropertyKey}";

    public int FlyNum => reward.PropertyKey switch
    {
        PropertyNames.Energy or PropertyNames.UnionContribution or PropertyNames.Star => FewFlyNum,
        PropertyNames.RazurGoods => (int)Math.Min(reward.Num, UsualFlyNum),
        _ => UsualFlyNum,
    };

    /// <summary>The icon of an event's skin, which comes before <see cref="PrefPath"/>.</summary>
    public Template? CustomFlyEffectGo =>
        reward.PropertyKey == PropertyNames.RazurGoods ? SkinUIMgr.Instance?.GetPrefab("dodivUvozi", "RewardPref_Razur") : null;

    /// <summary>The entry's display action has run.</summary>
    public bool IsDisplayed { get; private set; }

    public RewardCollectItem CreateContainer()
    {
        var node = new Node(nameof(RewardCollectItem)) { Layer = Layers.Of("AboveUI") };
        return reward.PropertyKey == PropertyNames.PetExp ? node.Add<RewardCollectPetExpItem>() : node.Add<RewardCollectItem>();
    }

    public void Display()
    {
        IsDisplayed = true;
        RewardDataStageEventHandler.Instance.OnRewardDisplay(reward);
    }
}
