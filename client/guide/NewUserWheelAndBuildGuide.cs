namespace Tidewarden.Client;

/// <summary>Leads a new player who has run short to the other page, where there is still something to do.</summary>
[Guide(GuideID.NewUserWheelAndBuild)]
public sealed class NewUserWheelAndBuildGuide : ForceGuideBase
{
    public const int ToWheel = 1, ToIsland = 2;

    /// <summary>The dialog's id is this plus <see cref="ToWheel"/> or <see cref="ToIsland"/>.</summary>
    private const int DialogBase = 221;

    private readonly int type;

    /// <param name="arg"><see cref="ToWheel"/> or <see cref="ToIsland"/>.</param>
    public NewUserWheelAndBuildGuide(object? arg) : base(GuideID.NewUserWheelAndBuild)
    {
        if (arg is int kind) type = kind;
        else Exit();
    }

    /// <summary>How often this player has been led to the island.</summary>
    public static int Guide2Island
    {
        get => UserPrefs.GetInt(PrefsKeys.GuideToIsland);
        set => UserPrefs.SetInt(PrefsKeys.GuideToIsland, value);
    }

    public static int Guide2Wheel
    {
        get => UserPrefs.GetInt(PrefsKeys.GuideToWheel);
        set => UserPrefs.SetInt(PrefsKeys.GuideToWheel, value);
    }

    /// <summary>In place of an offer to buy, once in each direction, if the other page has something left to do.</summary>
    public static bool TryStart()
    {
        if (GuideMgr.Instance.IsGuideFinish(GuideID.NewUserWheelAndBuild)) return false;
        bool toWheel = NavigationMgr.Instance.IsOnBuildPage && Global.userData.Energy.Value > 0 && Guide2Wheel == 0;
        bool toIsland = NavigationMgr.Instance.IsOnWheelPage && BuildMgr.Instance.CanBuildNum > 0 && Guide2Island == 0;
        if (toWheel) Guide2Wheel++;
        else if (toIsland) Guide2Island++;
        else return false;
        GuideMgr.Instance.ActiveGuide(GuideID.NewUserWheelAndBuild, toWheel ? ToWheel : ToIsland);
        return true;
    }

    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        if (type is not (ToWheel or ToIsland)) yield break;
        yield return ShowFingerWithMask(type == ToWheel ? GuideTargetID.NaviWheel : GuideTargetID.NaviBuild, dialogId: DialogBase + type);
        yield return null;
    }
}
