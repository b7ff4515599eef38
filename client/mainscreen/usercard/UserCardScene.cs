namespace Tidewarden.Client;

/// <summary>Where a player's card was opened, or an application sent. Reports and the server get the numbers.</summary>
public enum UserCardScene
{
    None, WorldChat, UnionChat, PrivateCaht, Message, PlayMate, Friend, Rank, BadMan, UnionScene, Attack, FriendHelp,
    IslandChampion = 13, DamageBuildBubble, ConstellationFriend, WishTreeTargetHead, CheckIsland, FriendInform, FriendApply,
    NormalRecommend = 21, SerachFriend, AdvancedSerach, WorldRank, CountryRank, UnionMessage, FriendHelpUsing,
}
