using Google.Protobuf;

namespace Tidewarden.Server;

/// <summary>The numbers go to the client.</summary>
internal enum LetterKind
{
    WantedFinish = 1, AttackDefense, AttackDamage, AttackDestroy, Steal, SystemMessage, WantedByOthers, SomeoneHelpWanted, FriendsWanted,
    PetRepair, Union, EmptyPlanet = 14, InviteReward = 101, VersionGift, EveningGift, RecallReward, TitledGift = 106,
    InviteActionReward = 108, InviteFollowUpReward, FriendHelp = 117, Recruitment, Pet = 201, DungeonInvite = 400, DungeonReward,
    Mail = 800, Question = 1001, WheelSealed = 2002,
}

/// <summary>A message or a mail in a player's <see cref="Mailbox"/>, which gives it its id and its times.</summary>
internal sealed record Letter(LetterKind Kind)
{
    public int Id { get; init; }

    /// <summary>When what it tells of has happened.</summary>
    public long Time { get; init; }

    /// <summary>When it was posted: later than <see cref="Time"/> if the player was away. 0 in a letter of an earlier version.</summary>
    public long PostedAt { get; init; }

    /// <summary>
    /// When it goes, claimed or not. Left at 0, it shows no countdown and stays for a week; a message with a reward stays until that is claimed.
    /// </summary>
    public long End { get; init; }

    /// <summary>The sender's uid; 0 for the game itself.</summary>
    public int From { get; init; }

    public string WantedName { get; init; } = "";
    public int SubType { get; init; }
    public IReadOnlyList<Prize> Prizes { get; init; } = [];

    /// <summary>A mail's texts. A system message and a titled gift have a title and a picture of "img/notice/", the former also a body.</summary>
    public string Title { get; init; } = "";
    public string SubTitle { get; init; } = "";
    public string Body { get; init; } = "";
    public string Picture { get; init; } = "";

    /// <summary>
    /// Instead of the three texts: where their keys begin. The player reads them in the language of that moment. A subtitle of its own stays.
    /// </summary>
    public string Words { get; init; } = "";

    /// <summary>The kind's own block, and the sub-messages, as they go on the wire.</summary>
    public byte[] Block { get; init; } = [];
    public IReadOnlyList<byte[]> SubMessages { get; init; } = [];

    /// <summary>A mail has been opened; a message has been listed.</summary>
    public bool IsSeen { get; set; }
    public bool IsClaimed { get; set; }

    internal bool IsMail => Kind == LetterKind.Mail;

    /// <summary>The client counts it in its badge.</summary>
    internal bool Waits => IsMail
        ? !IsSeen || (Prizes.Count > 0 && !IsClaimed)
        : Kind is >= LetterKind.InviteReward and <= LetterKind.InviteFollowUpReward or LetterKind.DungeonInvite or LetterKind.Question;

    /// <summary>Somebody has taken or broken something, and the player has not read of it.</summary>
    internal bool TellsOfLoss => !IsSeen && Kind is LetterKind.AttackDamage or LetterKind.AttackDestroy or LetterKind.Steal;

    public Letter With(IMessage block) => this with { Block = block.ToByteArray() };

    public Letter WithSub(MessageCenterMessageItemSubMessage sub) => this with { SubMessages = [.. SubMessages, sub.ToByteArray()] };
}

/// <summary>Raised before a mailbox is listed. What is posted now is in the list, and so is not pushed.</summary>
internal sealed record MailboxOpened(Player Player, string ClientVersion);

/// <summary>Raised for each listed message, so that its feature can put in what holds only at this moment.</summary>
internal sealed record MessageListed(Player Player, Letter Letter, MessageCenterMessageItem Item, Caller Caller);
