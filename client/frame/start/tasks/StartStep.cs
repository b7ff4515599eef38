namespace Tidewarden.Client;

/// <summary>
/// What may greet the player when the game starts, in the order in which it comes. A feature takes one with
/// <see cref="StartTaskAttribute"/>.
/// </summary>
public enum StartStep
{
    Subscription,
    UnfinishedHelp,
    UnfinishedRound,
    SystemReward,
    NoticeBoard,
    MessageCenter,
    IslandChampionshipReward,
    BonusPanel,
    HardworkReward,
    FunctionUnlockGuide,
    SceneGiftBagEntrance,
    SuperGiftBag,
    FriendsSendEnergy,
    Bulletins,
    BigPack,
    PetsOfflineWork,
    BackProtect,
}

/// <summary>
/// Marks a static method that is called at a step of the game's start; it may ask for the login reply. If it returns a routine's
/// steps, the later steps wait for them. What it wants to show, it queues: see <see cref="GameStartTask.Queue"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class StartTaskAttribute(StartStep step) : Attribute
{
    public StartStep Step => step;
}
