namespace Tidewarden.Client;

/// <summary>From the first pet through a raid with it down to the seabed, where it is carried, fed and raised.</summary>
[Guide(GuideID.Pet)]
public sealed class PetGuide() : ForceGuideBase(GuideID.Pet)
{
    private const int WelcomeDialog = 35, SkillDialog = 30, CarryDialog = 32, FeedDialog = 33, LevelDialog = 34;

    private static RewardDisplayInfo? _rewardInfo;

    static PetGuide()
    {
        LoginEnd.Happened += () =>
        {
            uiEnterEffectShow = false;
            feedingFinished = false;
            _rewardInfo = null;
        };
    }

    /// <summary>Whether the player has begun to dive to the pets during this guide.</summary>
    public static bool uiEnterEffectShow { get; set; }

    /// <summary>The guide's meal is over, eaten or not.</summary>
    public static bool feedingFinished { get; set; }

    private static UIPetMgr Screens => UIPetMgr.Instance;

    private static bool IsCarried => PetMgr.Instance.IsCarried(PetID.octopus);

    /// <summary>Takes the gift that comes with unlocking the pets. The guide presents it.</summary>
    public static void SetUnlockResult(JsonNode? gift) => SetUnlockResult(new RewardDisplayInfo(gift));

    public static void SetUnlockResult(RewardDisplayInfo gift) => _rewardInfo = gift;

    public override void Exit()
    {
        base.Exit();

        // Ended before its time, it must not keep what the server has given.
        PresentGift();
    }

    protected override IEnumerator MainGuide()
    {
        uiEnterEffectShow = feedingFinished = false;
        if (_rewardInfo is null)
        {
            // An earlier run was cut off. A player who has put a pet into a socket since then needs no more of this guide.
            if (!IsCarried && PetMgr.Instance.GetData(PetStatus.carry0).Id == 0) yield return CheckPetNew();
            else ReportFinished();
            yield break;
        }

        yield return ShowDialogListOnMask(WelcomeDialog);
        SetMaskActive(false);
        PresentGift();
        yield return WaitForTime(0.5f);
        while (RewardMgr.Instance.IsDisplayingReward) yield return null;
        yield return GuideNewPetNew();
    }

    private static void PresentGift()
    {
        RewardDisplayInfo? gift = _rewardInfo;
        _rewardInfo = null;
        gift?.Display();
    }

    private static bool IsAt(CameraStatus status) => GuideMgr.Instance.CameraStatus == status;

    private IEnumerator GuideNewPetNew()
    {
        bool isSeen = false;
        CoroutineProxy.Start(UINewPet.Show(PetID.octopus, _ => isSeen = true));
        while (!isSeen) yield return null;
        yield return WaitForTime(0.5f);

        SetMaskActive(true);
        EventCenter.Invoke(EventNames.BetMultipleChangeSignal);
        AllowSpin(true);
        yield return ShowFinger(GuideTargetID.Wheel, GuideTargetID.Wheel);
        AllowSpin(false);
        while (Wheel.Instance is { IsPlaying: true }) yield return null;
        while (Global.Camera is { IsPlaying: true }) yield return null;
        if (IsAt(CameraStatus.StealPrepare)) yield return UseOctopusNew();
    }

    private IEnumerator UseOctopusNew()
    {
        yield return WaitForGuideEventTrue(GuideEvent.UISkillSelectorShow);
        yield return WaitForTime(0.5f);
        if (UISkillSelector.GetOptionByID(PetID.octopus) is not { } option || !PetMgr.Instance.OwnPet(PetID.octopus)) yield break;
        GuideMgr.Instance.SetTarget(GuideTargetID.SelectSharkSkill, option.Children[0]);
        yield return ShowDialogListOnMask(SkillDialog);
        yield return ShowFingerWithMask(GuideTargetID.SelectSharkSkill);

        // The raid goes on by itself. One that fails shows no result.
        SetMaskActive(false);
        while (!GuideMgr.Instance.IsContainTargetKey(GuideTargetID.ConfirmButton))
        {
            if (IsAt(CameraStatus.Wheel)) yield break;
            yield return null;
        }

        yield return WaitForTime(0.3f);
        yield return WaitForCameraStatus(CameraStatus.Wheel);
        SetMaskActive(true);
        yield return CheckPetNew();
    }

    private IEnumerator CheckPetNew()
    {
        yield return WaitForCanAtiveGuide();
        yield return WaitForFingerTargetRegister(GuideTargetID.PetButton);
        yield return ShowFingerWithMask(GuideTargetID.PetButton);
        yield return WaitForGuideEvent(GuideEvent.UIPetShow);
        yield return Guide2CarryNew();
        yield return GuideToSecondaryPanelNew();
    }

    private IEnumerator Guide2CarryNew()
    {
        while (!Screens.Is1stActive) yield return null;
        if (Screens.GetTransForPetGuide(PetGuideTrans.carryArea) is not { } socket)
        {
            SetMaskActive(false);
            yield break;
        }

        GuideMgr.Instance.SetTarget(GuideTargetID.PetCarryArea, socket);
        yield return WaitForTime(0.7f);
        yield return ShowDialogListOnMask(CarryDialog);
        yield return ShowFingerWithMask(GuideTargetID.PetCarryArea);
        yield return PointAtCard();
        while (!IsCarried) yield return null;
        yield return WaitForTime(1);
        yield return PointAtCard();
    }

    private IEnumerator PointAtCard()
    {
        if (Screens.FindPetCard(PetID.octopus) is { } card)
            GuideMgr.Instance.SetTarget(GuideTargetID.PetClickPet, card.Node);
        yield return ShowFingerWithMask(GuideTargetID.PetClickPet);
    }

    private IEnumerator GuideToSecondaryPanelNew()
    {
        while (UIManager.Instance.CurrentWinId != WinID.UIPetDetail || !Screens.Is2ndActive) yield return null;
        yield return WaitForTime(0.5f);
        PetData octopus = PetMgr.Instance.GetData(PetID.octopus);
        if (octopus.CanFeed && Global.userData.Heart.Value > 0) yield return ShowSnack();
        if (!octopus.IsGrown && Global.userData.PetExp.Value > 0) yield return ShowTonic();
        ReportFinished();
    }

    private IEnumerator ShowSnack()
    {
        GuideMgr.Instance.SetTarget(GuideTargetID.PetEngery, Screens.GetTransForPetGuide(PetGuideTrans.heart)!);
        GuideMgr.Instance.SetTarget(GuideTargetID.PetEngeryBtn, Screens.GetTransForPetGuide(PetGuideTrans.heartClickBtn)!);
        yield return ShowDialogListOnMask(FeedDialog);
        ShowTopMask(GuideTargetID.PetEngery);
        yield return ShowFingerWithMask(GuideTargetID.PetEngeryBtn);
        HideTopMask();
        while (!feedingFinished) yield return null;
    }

    private IEnumerator ShowTonic()
    {
        GuideMgr.Instance.SetTarget(GuideTargetID.PetLeveUp, Screens.GetTransForPetGuide(PetGuideTrans.levelUp)!);
        ShowTopMask(GuideTargetID.PetPatch);
        yield return ShowDialogList(LevelDialog);
        yield return ShowFingerWithMask(GuideTargetID.PetLeveUp);
        HideTopMask();
    }
}
