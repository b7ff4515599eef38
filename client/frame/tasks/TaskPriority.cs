namespace Tidewarden.Client;

/// <summary>Who goes first in the task queue. A task made without a priority has 0.</summary>
public static class TaskPriority
{
    public const int GameStart = 100;
    public const int StartNews = 99;
    public const int GainPet = 32;
    public const int UpgradeWheel = 31;
    public const int FucUnlockChangeIcon = 30;
    public const int IslandChampion = 29;
    public const int BeyondFriend = 28;
    public const int NewIslandReward = 27;
    public const int WheelResultWheelEvent = 27;
    public const int PlanetUpgrade = 26;
    public const int WheelResultCollectAnim = 26;
    public const int GetPushReward = 25;
    public const int UnionTargetScore = 25;
    public const int Rating = 24;
    public const int VipWheelEventReward = 24;
    public const int Notification = 23;
    public const int UnionSeasonReward = 0;
    public const int UnionLevelUp = -1;
    public const int UnionChiefChange = -2;
    public const int UnionDonation = -3;
    public const int UnionGroup = -4;
    public const int FucUnlock = -11;
    public const int AchievementGiftBag = -12;
    public const int Guide = -20;
    public const int WheelNoEngryPopup = -50;
    public const int BetChangeAni = -51;
    public const int JoinSmashEggs = -100;
}

public static class GameTaskNames
{
    public const string Notification = "Notification";
    public const string BeyondFriend = "BeyondFriend";

    /// <summary>A prefix; the type of the offer follows.</summary>
    public const string SubsidySceneTriggle = "SubsidyScene_";
}
