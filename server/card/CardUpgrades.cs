namespace Tidewarden.Server;

/// <summary>At the first login after a sea is complete, its gold cards earn stars and energy. They stay in the album.</summary>
internal sealed class CardUpgrades : Feature
{
    private CardBook Book => Get<CardBook>();

    /// <summary>The complete seas whose reward waits.</summary>
    public uint[] SeasFor(Player player)
    {
        Album album = Get<Albums>().Of(player);
        return [.. Book.Groups.GroupBy(group => group.SetId)
            .Where(sea => !album.UpgradedSeas.Contains((int)sea.Key) && sea.All(group => Get<Albums>().IsComplete(player, group)))
            .Select(sea => sea.Key)];
    }

    [Path("guardCard/upgradeList")]
    public Reply List(Player player)
    {
        int[] cards = CardsOf(SeasFor(player));
        var rewards = new CommonRewardData { Reward = { RewardFor(cards).Select(prize => prize.ToMessage()) } };
        return Ok(new GuardCardUpgradeInfoRsp { Cards = { cards }, Rewards = rewards });
    }

    [Path("guardCard/upgradeReward")]
    public Reply Claim(Player player)
    {
        uint[] seas = SeasFor(player);
        if (seas.Length == 0) return Refuse(ZALT_ERR.EHasReward);
        foreach (uint sea in seas) Get<Albums>().Of(player).UpgradedSeas.Add((int)sea);
        return Ok(new GuardCardUpgradeRewardRsp { Data = Rewards.Grant(player, RewardFor(CardsOf(seas))).ToMessage() });
    }

    private int[] CardsOf(uint[] seas) => [.. Book.All.Where(card => card.IsGold && seas.Contains(card.Group.SetId)).Select(card => card.Id)];

    private Prize[] RewardFor(int[] cards)
    {
        if (cards.Length == 0) return [];
        return [new Prize(Prop.Star, cards.Length * Book.UpgradeStars), new Prize(Prop.Energy, cards.Length * Book.UpgradeEnergy)];
    }
}
