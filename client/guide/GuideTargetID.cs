namespace Tidewarden.Client;

/// <summary>What a guide can point at. The numbers are the keys of the guides' table.</summary>
public enum GuideTargetID
{
    None = 0, Wheel = 1, BuildButton = 2, BuyBuilding = 3, BuyBuildBg = 4, RevengeTab = 5, AttackFriendsTab = 6, RevengeButton = 7,
    AttackSelect = 8, ConfirmButton = 9, ConfirmMain = 10, NaviWheel = 11, NaviBuild = 12, RepairButton = 13, SavingPot = 14,
    HandbookRewadBtn = 15, TaskButton = 16, MainTaskRewardBtn = 17, TaskCenterCloseBtn = 18, MainTaskInfo = 19, MainMenuBtn = 20,
    MainMenuFriendBtn = 21, MainMenuMapGoldBtn = 23, SendEnergyBtn = 24, SendEnergyWiget = 25, ActivityUnlockBtn = 26, Money = 27,
    HandbookRole = 28, HandbookStory = 29, SelectSharkSkill = 30, PetButton = 31, PetCarryArea = 32, PetClickPet = 33, PetEngery = 35,
    PetEngeryBtn = 36, PetPatch = 37, PetLeveUp = 38, PetFirstClose = 39, UnionButton = 40, UIInformConfirmBtn = 42,
    HandbookReward = 43, PetSecondClose = 44, PetOctopus = 45, HandbookEntInBuild = 46, MapGoldUpgradeEnsureBtn = 57,
    MapGoldUpgradeLevelBtn = 58, MapGoldClaimBtnn = 59, ActivitySpread = 60, ActivityDungeonBtn = 61, ActivityPuzzleBtn = 62,
    VadedIvorBtn = 63, DungeonClickSummon = 64, DungeonClickOpenBtn = 65, DungeonCannon = 66, PuzzleInfo = 67, PuzzleBottomList = 68,
    RingRect = 71, DungeonInviteBtn = 72, UIDungeonInviteBtn = 73, MiniShieldRectBtn = 74, MiniShieldGuideBuilging = 75,
    ConfirmUseMiniShield = 76, VadedIvorGiftSpine = 77, PrizePoolRewardBtn = 78, HelpCard = 84, HelpCardMiddle = 85,
    MainGuardCardBtn = 87, GuardCardFirstGroup = 88, GuardCardGroupReward = 89, RecruitmentBtn = 90, UnionDotationEntrance = 91,
    ActionActivityEntrance = 92, WishTreeEntrance = 93, BetMultipleButton = 94, IndentMissions = 95, IndentMissionBox = 96,
    IndentMissionTrade = 97, ScratchCardItem = 98, MiniShieldTipsConfirm = 99, ActivitySkinSystemBtn = 100, StealSelect = 101,
    UIMainCoinArea = 102, BuildPanel = 103, GuideIntroduceConfirmBtn = 104, CashKing = 105, WheelRotateTarget = 106, WheelSeal = 107,
    MAX = 108,
}

public enum GuideTargetType { UI, Scene, SpecialScene, WheelButton }
