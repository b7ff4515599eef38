namespace Tidewarden.Client;

/// <summary>The card's multiplier. A tap explains it.</summary>
public sealed class ScratchMutipleUI : Component
{
    [Bound] private Text _showText = null!;
    [Bound] private Text _effectText = null!;
    [Bound] private Animator _anim = null!;

    public void SetNum(string text)
    {
        _showText.Value = text + "x";
        _effectText.Value = text + "x";
    }

    public void PlayAnimation(string trigger)
    {
        if (_anim.IsRunning) _anim.SetTrigger(trigger);
    }

    protected override void Awake() =>
        Node.Require<Button>().Clicked += static () => UIManager.Open(WinID.UIScratchCardMutipleTips);
}

/// <summary>The icon of a prize in a line of the news.</summary>
public sealed class ScratchReward : RichTextPrefabSetterBase
{
    [Bound] private Image _image = null!;

    public override void Init(object? obj)
    {
        base.Init(obj);
        if (obj is RewardDetailData reward) CoroutineProxy.Start(PropertyUtils.SetRewardIcon(_image, reward));
    }
}

/// <summary>A finger points at a field that can be scratched. It goes when a field has been scratched or another window is in front.</summary>
[Guide(GuideID.ScratchCard)]
public sealed class ScratchCardGuide : OptionalGuideBase
{
    private GuideTarget? _target;

    public ScratchCardGuide() : base(GuideID.ScratchCard) => ScratchCardMgr.Instance.isPlayingGuide = true;

    public override void Exit()
    {
        base.Exit();
        ScratchCardMgr.Instance?.isPlayingGuide = false;
    }

    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        yield return Wait.EndOfFrame;
        _target = GuideMgr.Instance.GetTarget(GuideTargetID.ScratchCardItem);
        SetMaskActive(false);
        ShowFingerOutMaskSyn(GuideTargetID.ScratchCardItem);
    }

    protected override bool IsPause()
    {
        _target ??= GuideMgr.Instance.GetTarget(GuideTargetID.ScratchCardItem);
        return _target?.transform.Alive() is not { ActiveInTree: true } || !ScratchCardMgr.Instance.CanShowGuide();
    }
}
