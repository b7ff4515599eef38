namespace Tidewarden.Client;

/// <summary>The stages of the big pack side by side. Each that is done uncovers its part of a picture, which is joined at the end.</summary>
[EndsWith(ActivityName.BigPack)]
public sealed class UIBigPack : UIWin
{
    /// <summary>Seconds for the two animations of a stage.</summary>
    [Bound] private float _playBackImgTime = 1, _playUnlockTime = 0.8f;

    [Bound] private Button _closeBtn = null!;
    [Bound] private Text _countDownTimeText = null!;

    /// <summary>In the order of the stages.</summary>
    [Bound] private List<BigPackItem> _itemList = [];

    [Bound] private Node _desGo = null!;
    [Bound] private Node _contentGo = null!;
    [Bound] private Node _compeleteGo = null!;
    [Bound] private Node _caidaiGo = null!;
    [Bound] private Animator _anim = null!;

    private bool _isPlayingAnim;

    private static BigPackData Data => BigPackMgr.Instance.BigPackData;

    public override void HandlerForBackButton() => Run(CloseWin());

    /// <summary>Called by the clips at their ends.</summary>
    public void PauseAnim()
    {
        _anim.Enabled = false;
        _isPlayingAnim = false;
    }

    /// <summary>Called by the clip that joins the picture.</summary>
    public void SetCollect()
    {
        _contentGo.SetActive(false);
        _desGo.SetActive(false);
        _compeleteGo.SetActive(true);
    }

    public void PlayAudio() => AudioPlayer.Play("MutipleWheelOpen.mp3");

    protected override void OnAwake()
    {
        _anim.Enabled = false;
        _closeBtn.Clicked += () => Run(CloseWin());
    }

    protected override void OnWinEnable()
    {
        Listeners.On<BigPackBuyTimeChangeParam>(EventNames.BigPackBuyTimeChange, change =>
        {
            if (!change.hadUpStage) _itemList.ElementAtOrDefault(Data.CurrentStage)?.FreshNum();
            else GameStateUtils.DisableInputUntil(PlayUpStage());
        });
    }

    protected override void OnOpen(object? openParams)
    {
        StopRoutines();
        PauseAnim();
        _caidaiGo.SetActive(false);
        _desGo.SetActive(!Data.FinishAll);
        _contentGo.SetActive(!Data.FinishAll);
        _compeleteGo.SetActive(Data.FinishAll);
        Run(Ticker.Show(_countDownTimeText, BigPackMgr.Instance.GetRemainTime));
        if (Data.FinishAll) return;
        foreach ((int index, BigPackItem item) in _itemList.Index())
        {
            item.Node.SetActive(index < Data.stageDataList.Count);
            if (item.Node.Active) item.SetDataAndUI(Data.stageDataList[index]);
        }

        PlayAnim("open");
        foreach (BigPackData.StagePackData stage in Data.stageDataList.Skip(Data.CurrentStage))
            BigPackItem.Report(ReportAction.PanelExposure, ReportOperationType.None, ReportPartnerType.None, stage);
    }

    private void PlayAnim(string trigger)
    {
        _anim.Enabled = true;
        _isPlayingAnim = true;
        _anim.SetTrigger(trigger);
    }

    private IEnumerator CloseWin()
    {
        if (!Data.FinishAll)
        {
            PlayAnim("close");
            while (_isPlayingAnim) yield return null;
        }

        Close();
    }

    private IEnumerator PlayUpStage()
    {
        if (_itemList.ElementAtOrDefault(Data.CurrentStage - 1) is not { } done) yield break;
        done.FreshNum();
        done.PlayBackImg();
        yield return Wait.Seconds(_playBackImgTime);
        if (IsDestroyed || !IsOpened) yield break;
        if (Data.FinishAll)
        {
            PlayAnim("compose");
            while (_isPlayingAnim && IsOpened) yield return null;
        }
        else if (_itemList.ElementAtOrDefault(Data.CurrentStage) is { } next)
        {
            next.PlayUnlockAnim();
            next.ShowLocalPayChannelGroup();
            yield return Wait.Seconds(_playUnlockTime);
        }
    }
}
