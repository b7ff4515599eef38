namespace Tidewarden.Client;

/// <summary>What the rewards of some scenes bring besides counted properties.</summary>
internal static class SceneRewards
{
    private static SceneSubsidyMgr Offers => SceneSubsidyMgr.Instance;

    /// <summary>Takes the bottle away if the player's new total of energy is above the scene's limit.</summary>
    [SceneReward(SceneSubsidyType.NoEnergy)]
    private static void OnEnergy(SceneReward reward)
    {
        if (reward.Data.GetLong(PropertyNames.Energy, Global.userData.Energy.RealValue) <= reward.Offer.GetIntExtraParam()) return;
        Offers.HasTriggerNoEnergyScene = false;
        EventCenter.Invoke(EventNames.RefreshSceneSubsidyStatus);
    }

    [SceneReward(SceneSubsidyType.RepairBuilding)]
    private static void OnRepair(SceneReward reward) => Offers.ChooseAnotherRepair(reward.IsSuccess);

    /// <summary>The lottery's window runs to the prize before it shows it, unless it was closed before the film.</summary>
    [SceneReward(SceneSubsidyType.Lottery)]
    private static void OnLottery(SceneReward reward)
    {
        reward.DefaultDisplayReward = !UIManager.Instance.IsWinShowing(WinID.UIAdvertisingLottery);
        if (!reward.IsSuccess || reward.DefaultDisplayReward) return;
        int index = reward.Data.GetInt("lotteryID") - 1;
        EventCenter.Invoke(EventNames.AdvertisingLotteryReward, new AdvertisingLotteryReward(index, reward.Info));
    }

    [SceneReward(SceneSubsidyType.ShopADGiftBox1)]
    [SceneReward(SceneSubsidyType.ShopADGiftBox2)]
    private static void OnBox(SceneReward reward)
    {
        if (reward.IsSuccess) Offers.FreshADBoxes(reward.Data);
    }

    [SceneReward(SceneSubsidyType.ShotBirdExchangeChance)]
    private static void OnExchangeLimit(SceneReward reward)
    {
        if (!reward.IsSuccess) return;
        VadedIvorData data = VadedIvorContext.Instance.Data;
        data.SetExchangeLimit(reward.Data.GetInt("rewardLimit", data.MaxExchangeGiftCount));
        EventCenter.Invoke(EventNames.VadedIvorUpdateProp);
    }

    [SceneReward(SceneSubsidyType.RecoverPetEnergy)]
    private static void ParseReward_RecoverPetEnergy(SceneReward reward)
    {
        if (!reward.IsSuccess || reward.Data.GetJson("petData") is not { } told || !told.HasKey("id")) return;
        int id = told.GetInt("id");
        PetData pet = PetMgr.Instance.GetData(id);
        pet.UpdateMp(told.GetInt("value", pet.MpMax));
        EventCenter.Invoke(EventNames.PetEnergyUpdate, id);
    }
}
