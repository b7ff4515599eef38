namespace Tidewarden.Client;

/// <summary>A complete group flies out of the cards' button, to where its name then stands above the prize.</summary>
public sealed class UIGuardCardGroupRewardAnimat : UIWin<GuardCardRewardAnimatData>
{
    private const float StartScale = 0.1f, RisenScale = 0.4f, GrowthInFlight = 0.5f, RiseSeconds = 0.5f, FlySeconds = 0.6f, WaitSeconds = 0.55f;

    [Bound] private Node _groupIcon = null!, _targetPos = null!;
    [Bound] private UICdnImage _icon = null!;
    [Bound] private Text _nameText = null!;

    /// <summary>The tag above the prize has taken the icon's place.</summary>
    public void HideIcon() => _groupIcon.SetActive(false);

    protected override void OnOpen(GuardCardRewardAnimatData data)
    {
        GuardCardMgr.Instance.SetGroupIcon(_icon, data.GuardCardGroupData);
        _nameText.Value = data.GuardCardGroupData.Name;
        Listeners.On(EventNames.UIDisplayReward3dDestroyExtraTag, CloseWithoutParam);
        Run(Play(data));
    }

    [WindowSample(WinID.UIGuardCardGroupRewardAnimat)]
    private static GuardCardRewardAnimatData Sample() =>
        new(new GuardCardGroupData(new pb.GuardCardNewConfig { GroupId = 1, UnlockPlanet = 1 }), null);

    private IEnumerator Play(GuardCardRewardAnimatData data)
    {
        _groupIcon.SetActive(true);
        _groupIcon.LocalScale = new Vector3(StartScale);
        if (GuideMgr.Instance.GetTarget(GuideTargetID.MainGuardCardBtn) is { } album)
            _groupIcon.Position = album.transform.Position;
        yield return _groupIcon.ScaleTo(RisenScale, RiseSeconds).Eased(Ease.OutSine);

        AudioPlayer.Play("GuardCardGainStore.mp3");
        Vector3 start = _groupIcon.LocalPosition, end = _targetPos.LocalPosition;
        var middle = new Vector3(start.X + 0.35f * (end.X - start.X), end.Y + 200, 0);
        Tween.To(0, 1, FlySeconds, t =>
        {
            _groupIcon.LocalPosition = Bezier.GetPoint(start, middle, end, t);
            _groupIcon.LocalScale = new Vector3(RisenScale + GrowthInFlight * t);
        }).Eased(Ease.OutSine).For(_groupIcon);
        yield return Wait.Seconds(WaitSeconds);

        // A reward with nothing to show has no tag whose removal would close this window.
        Listeners.On(EventNames.OnRewardDisplayComplete, CloseWithoutParam);
        data.AnimatFinishCallback?.Invoke();
    }
}
