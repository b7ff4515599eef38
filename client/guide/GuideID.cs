namespace Tidewarden.Client;

/// <summary>The numbers are bits of the server's record of finished guides, counted from 1.</summary>
public enum GuideID
{
    None = 0, Pet = 1, Dungeon = 2, Story = 3, UnionTask = 4, Bet = 5, AttackFriend = 6, OreIsland = 7, MiniShield = 8, SkinSystem = 9,
    Novice = 11, FucUnlock = 14, Union = 15, Puzzle = 17, Usectopus = 18, VadedIvor = 22, DungeonInvite = 24, VadedIvorPlay = 26,
    VadedIvorGift = 27, BrokeProtect = 28, BetUnlockMultiple = 35, WheelAutoPlayGuide = 36, HelpUnlock = 37, FriendHelpUseGuide = 39,
    GuardCard = 40, Recruitment = 41, UnionDotation = 42, WishTree = 43, NewUserWheelAndBuild = 44, IndentMission = 45, ScratchCard = 46,
    WheelEventNovice = 47, ToPlayWheel = 48, ToBuild = 49, WheelSeal = 50, MAX = 51,
}
