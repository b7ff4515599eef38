namespace Tidewarden.Client;

/// <summary>How an offer is taken.</summary>
public enum SceneSubsidyWay { None, Advertising, Share }

/// <summary>The moments of play that have an offer, by the names under which the server knows them.</summary>
public static class SceneSubsidyType
{
    public const string DungeonShell = "dungeon";
    public const string ShotBird = "slingshot";
    public const string StealLittle = "steal";
    public const string RepeatedShield = "attack";
    public const string WheelMinMoney = "zhuanpan3";
    public const string RepeatedPiece = "pic";
    public const string NoEnergy = "tili";
    public const string DefeatBoss = "boss";
    public const string NoSpeaker = "worldChat";
    public const string RecoverPetEnergy = "petSp";
    public const string PuzzleExchangeChance = "picRewardLimit";
    public const string ShotBirdExchangeChance = "slingshotRewardLimit";
    public const string Lottery = "lottery";
    public const string GuardCardNormalBox = "mallGuardCardBox";
    public const string SuperGuardCardBox = "superGuardCardBox";
    public const string RepairBuilding = "repairBuild";
    public const string GuessRevive = "guessRevive";
    public const string RepeatedFruit = "fruitSubsidy";
    public const string FreeScratchCard = "scratchCard";
    public const string FreeRazurLottery = "FreeRazurLottery";
    public const string ShopADGiftBox1 = "shopADGiftBox1";
    public const string ShopADGiftBox2 = "shopADGiftBox2";
    public const string EarningOnline = "earningOnline";

    /// <summary>The number that stands for the scene in share windows and reports.</summary>
    public static ShareType MapToShareType(string type) => type switch
    {
        DungeonShell => ShareType.DungeonShare,
        ShotBird => ShareType.VadedIvor,
        StealLittle => ShareType.StealShare,
        RepeatedShield => ShareType.ShieldShare,
        WheelMinMoney => ShareType.WheelShare,
        RepeatedPiece => ShareType.PicPiece,
        NoEnergy => ShareType.FirstNoEnergy,
        DefeatBoss => ShareType.DefeatBossAd,
        NoSpeaker => ShareType.NoSpeakerAd,
        RecoverPetEnergy => ShareType.RecoverPetEnergyAd,
        PuzzleExchangeChance => ShareType.PuzzleExchangeChanceAd,
        ShotBirdExchangeChance => ShareType.ShotBirdExchangeChanceAd,
        Lottery => ShareType.LotteryAd,
        GuardCardNormalBox => ShareType.GuardCardNormalBoxAd,
        SuperGuardCardBox => ShareType.SuperGuardCardBox,
        RepairBuilding => ShareType.RepairBuildingAd,
        GuessRevive => ShareType.GuessRevive,
        RepeatedFruit => ShareType.RepeatedFruit,
        FreeScratchCard => ShareType.ScratchCard,
        FreeRazurLottery => ShareType.RazurLottery,
        ShopADGiftBox1 => ShareType.ADGiftBox1,
        ShopADGiftBox2 => ShareType.ADGiftBox2,
        EarningOnline => ShareType.EarningOnline,
        _ => ShareType.None,
    };
}

/// <summary>Where a pet's energy is wanted: the extra report parameter of <see cref="SceneSubsidyType.RecoverPetEnergy"/>.</summary>
public static class SceneSubsidyExtraParamKey
{
    public const string Attack = "fire", Steal = "steal";
}
