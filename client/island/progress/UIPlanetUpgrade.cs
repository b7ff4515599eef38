namespace Tidewarden.Client;

/// <summary>The rush event's window: the next reward, the time that is left, and the way to the build page.</summary>
[EndsWith(ActivityName.PlanetUpgrade)]
public sealed class UIPlanetUpgrade : UIWin
{
    [Bound] private Button _btn2Build = null!;

    /// <summary>Its first child is the sample of the items.</summary>
    [Bound] private Node _rewardContainer = null!;
    [Bound] private Text _remainTime = null!;
    [Bound] private Node _loading = null!;

    private static PlanetUpgradeMgr Event => PlanetUpgradeMgr.Instance;

    protected override void OnAwake() => _btn2Build.Clicked += OnBtn2BuildClick;

    protected override void OnOpen(object? openParams)
    {
        StopRoutines();
        if (!Event.IslandLegal)
        {
            Event.ShowIllegalTip();
            Close();
            return;
        }

        Run(SetReward());
        Run(Ticker.Show(_remainTime, static () => Event.LeftTime < 1
            ? Language.GetText("Activity.Tips.HasOver", "")
            : Language.GetText("GiftBag.Tips.CountDown", Utils.SecondToHMS(Event.LeftTime))));
    }

    private static IEnumerator GoBuilding()
    {
        yield return Global.Camera?.Play(CameraStatus.Build);
        BuildMgr.Instance.Show();
    }

    private void OnBtn2BuildClick()
    {
        UIManager.Instance.CloseAllWinNotBottom();
        if (IsOpened) Close();
        CoroutineProxy.Start(GoBuilding());
    }

    private IEnumerator SetReward()
    {
        _rewardContainer.SetActive(false);
        _loading.SetActive(Event.Reward.RewardCount == 0);
        yield return Event.WaitForReward();
        _loading.SetActive(false);
        _rewardContainer.SetActive(true);
        Event.Reward.ShowInRow(_rewardContainer);
    }
}
