namespace Tidewarden.Client;

/// <summary>Where a message, task or banner leads. The numbers travel in the server's data.</summary>
public enum JumpType
{
    None = 0, InviteReward = 1, CheckSelfIsland = 2, Map = 3, UnionTask = 4, WorldChat = 5, Union = 6, Island = 8, Wheel = 9,
    SendEnergy = 10, GoldIsland = 12, Dungeon = 13, Puzzle = 14, VadedIvor = 15, Pet = 16, BadMan = 18, AddFriends = 19,
    BuildIsland = 20, FirstPay = 21, UnionInfo = 25, DungeonFriendList = 26, PlayBet = 28, CallBack = 33, TimeGiftBag = 34, Shop = 37,
    SuperGiftBag = 38, CumuRecharge = 44, UnionCompetition_join = 47, UnionCompetition_finish = 48, ActivityConsume = 49,
    WheelEvent = 50, GuardCardExchange = 53, PlanetUpgrade = 55, ShopEnergy = 56, ShopMoney = 57, ShopItem = 58, ShopDiamond = 59,
    ShopGuardCardBox = 60, Recruitment = 63, IslandChampionship = 64, SingleRecharge = 67, GuardCard = 70, UnionChampion = 71,
    DiamondMaker = 72, ActivityPanel = 73, RecommendPanel = 74, RankList = 75, WishTree = 76, GrowBox = 77, NoticeBoard = 79,
    BonusExchange = 80, IndentMission = 82, GroupBanner = 83, TaskPanel = 86, InviteInTaskPanel = 87, WheelSkinSelect = 88,
    SmashEggs = 89, GoldCardExchange = 90, BulletinPicture = 91, Pass = 92, ScratchCard = 93, SceneGiftBag = 94, MultiGiftBag = 95,
    BingoInvite = 96, AchieveGiftBag = 97, WheelEventDetails = 98, BigPack = 99, RazurLottery = 100, BindAccount = 101,
}
