namespace Tidewarden.Client;

/// <summary>Which buttons another player's card has, and which of them are locked.</summary>
internal readonly record struct CardButtons(bool Add, bool Delete, bool Chat, bool Visit, bool Wanted, bool IsChatLocked, bool IsVisitLocked)
{
    public static CardButtons For(UserCardScene scene, bool isSelf, bool isFriend, bool canDelete)
    {
        // A round must not be left half played.
        bool isInRound = scene is UserCardScene.Attack or UserCardScene.FriendHelpUsing;
        isFriend &= !isSelf;
        var usual = new CardButtons(
            Add: !isSelf && !isFriend, Delete: isFriend && canDelete, Chat: isFriend, Visit: !isSelf, Wanted: false,
            IsChatLocked: isInRound || scene == UserCardScene.PrivateCaht, IsVisitLocked: isInRound);
        return scene switch
        {
            UserCardScene.UnionMessage => usual with { Delete = false, Chat = false, Visit = false },
            UserCardScene.DamageBuildBubble => usual with { Add = false, Chat = false, Wanted = true },
            UserCardScene.IslandChampion => usual with { Chat = false, Visit = false },
            _ => usual,
        };
    }
}
