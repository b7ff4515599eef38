using static Tidewarden.Client.FriendHelpActionStage;

namespace Tidewarden.Client;

/// <summary>Leads through the first help: the pick, the way to the island, the swipe.</summary>
[Guide(GuideID.HelpUnlock)]
public sealed class FriendHelpGuide() : ForceGuideBase(GuideID.HelpUnlock)
{
    private const int CardDrawn = 192, AtIsland = 193, WellDone = 194, NoFriend = 195, NoBuildingFix = 196, HelpLimit = 197, GiftsComeBack = 198;
    private const float CardsArriveSeconds = 0.7f;
    private static readonly Vector2 OnCard = new(0, -315), CardSize = new(220, 280);

    private bool _isShowingDrag;

    /// <summary>Where the card waits on the screen for its swipe.</summary>
    internal static Box Card => new(Screen.Size / 2 + OnCard - CardSize / 2, CardSize);

    private static FriendHelpMgr Help => FriendHelpMgr.Instance;

    private static FriendHelpActionStage Stage => FriendHelpAction.Instance.CurrentStage;

    private static bool IsAtIsland => Global.Camera?.Status == CameraStatus.Help;

    /// <summary>The hand starts on the card: a swipe from the middle of the screen would not count.</summary>
    internal static void ShowSwipeUp() => UIGuide.Instance?.ShowDrag(OnCard, OnCard + new Vector2(0, 200), 0);

    protected internal override void OnGuideExit()
    {
        base.OnGuideExit();
        GuideMgr.Instance.ReportGuide(Type);
    }

    /// <summary>Ends the guide at once: the help waits for the guide's next step, and now goes on without it.</summary>
    protected override void OnLetGo() => ExitOnce();

    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        if (Help.Sequence is not { } sequence) yield break;
        yield return WaitForWheelPlayFinish();
        try
        {
            GameStateMgr.Instance.InputEnabled.SetValue(false, GameStateChannel.Guide);
            yield return WaitForTime(CardsArriveSeconds);
        }
        finally
        {
            GameStateMgr.Instance?.InputEnabled.SetValue(true, GameStateChannel.Guide);
        }

        while (!GuideMgr.Instance.IsContainTargetKey(GuideTargetID.HelpCard) && !sequence.IsOver) yield return null;
        if (!sequence.IsPicked) yield return ShowFingerOutMask(GuideTargetID.HelpCard);
        while (Stage != prepareToFly && !sequence.IsOver) yield return null;
        if (!sequence.IsOver) yield return Help.Data!.IsLimit ? ExplainRefusal(sequence) : LeadToIsland(sequence);
    }

    // The help's own steps run on its manager: they must not end with the guide.
    private static IEnumerator ExplainRefusal(FriendHelpSequence sequence)
    {
        int reason = Help.Data!.FailType switch
        {
            FriendHelpFailType.NobuildingFix => NoBuildingFix,
            FriendHelpFailType.HelpLimit => HelpLimit,
            _ => NoFriend,
        };
        yield return ShowDialogListOnMask(reason);
        yield return Help.Run(sequence.ToSpin());
    }

    private IEnumerator LeadToIsland(FriendHelpSequence sequence)
    {
        yield return ShowDialogListMaskTarget(GuideTargetID.HelpCardMiddle, CardDrawn);
        yield return null;
        yield return ShowFingerWithMask(GuideTargetID.HelpCardMiddle);
        yield return GameStateUtils.DisableInputUntil(Help.Run(sequence.ToIsland()));
        yield return null;
        UIGuide.Subject = Card;
        try
        {
            yield return ShowDialogList(AtIsland);
        }
        finally
        {
            UIGuide.Subject = default;
        }

        // The player may choose another island first.
        SetMaskActive(false);
        while (IsAtIsland && Stage is not (useUnpause or animFinish))
        {
            ShowDragHint(Stage == readyToUse && AttackTargetPanel.Instance is not { SliderPanelVisible: true });
            yield return null;
        }

        ShowDragHint(false);
        while (IsAtIsland && Stage != animFinish) yield return null;
        if (!IsAtIsland) yield break;
        SetMaskActive(true);
        yield return ShowDialogList(WellDone, GiftsComeBack);
    }

    private void ShowDragHint(bool shown)
    {
        if (shown == _isShowingDrag) return;
        _isShowingDrag = shown;
        if (shown) ShowSwipeUp();
        else HideDrag();
    }
}

/// <summary>Shows the swipe to a player who hesitates over the island.</summary>
[Guide(GuideID.FriendHelpUseGuide)]
public sealed class FriendHelpUseGuide() : OptionalGuideBase(GuideID.FriendHelpUseGuide)
{
    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        if (!IsPause()) FriendHelpGuide.ShowSwipeUp();
    }

    protected override bool IsPause() => FriendHelpSequence.IsListExpanded || FriendHelpAction.Instance.CurrentStage != readyToUse
        || Global.Camera?.Status != CameraStatus.Help;
}
