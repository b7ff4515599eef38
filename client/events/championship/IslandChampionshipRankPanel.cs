namespace Tidewarden.Client;

/// <summary>The board. The player's own row floats over the list while the real one is out of view.</summary>
public sealed class IslandChampionshipRankPanel : UIWin
{
    private const int OneMinute = 60, ItemCountPreView = 5;
    private const float ItemHeight = 125;
    private const int RankRow = 0, Spacer = 1;

    [Bound] private Node _loadingGo = null!;
    [Bound] private Button _btnSocialTip = null!;
    [Bound] private Button _closeBtn = null!;
    [Bound] private Text _timeText = null!;
    [Bound] private VirtualList _rankVList = null!;
    [Bound] private IslandChampionshipRankItem _selfRankItem = null!;
    [Bound] private Image _titleImg = null!;
    [Bound] private IslandChampionshipStageRewardItem _stages = null!;

    /// <summary>What a card box of a row holds.</summary>
    [Bound] private TapShowItem _tapShowItem = null!;
    [Bound] private Text _descTipsText = null!;

    private Rect _viewTrans = null!;
    private IslandChampionshipData _data = null!;
    private bool _isInit, _isRewardOffered;

    protected override void OnAwake()
    {
        _btnSocialTip.Clicked += () => UIManager.Open(WinID.IslandChampionshipSocialTip);
        _closeBtn.Clicked += CloseWithoutParam;
        _rankVList.GetItemPrefabIndex = GetItemPrefabIndex;
        _rankVList.OnRequestItem = RequestItem;
        _rankVList.scrollRect.Scrolled += ShowHideSelfRankItem;
        _viewTrans = _rankVList.scrollRect.Rect;
        _selfRankItem.Node.SetActive(false);
        _data = IslandChampionshipMgr.Instance.Data;
    }

    protected override void OnStart() => Global.Assets.loadingPrefab?.Instantiate(_loadingGo);

    protected override void OnWinEnable() => Run(StartChampionCountdown());

    protected override void OnOpen(object? openParams)
    {
        Run(Init());
        _titleImg.SetNativeSize();
        _stages.Node.SetActive(IslandChampionshipMgr.Instance.StageRewardOpend);
        _tapShowItem.HideImmediately();
    }

    protected override void OnClose()
    {
        base.OnClose();
        _isInit = false;
        _isRewardOffered = false;
        IslandChampionshipMgr manager = IslandChampionshipMgr.Instance;
        if (manager.ChampionshipStatus == IslandChampionshipStatus.FinishReward && !manager.HasReward)
            CoroutineProxy.Start(manager.ReCheckData());
    }

    private IEnumerator StartChampionCountdown()
    {
        while (IslandChampionshipMgr.Instance.ChampionshipLeftTime is >= 1 and var left)
        {
            if (left == OneMinute) Run(MinuteInit());
            _timeText.Value = Language.GetText("IslandChampion.RankPanel.Time", Utils.SecondToHMS(left));
            yield return Ticker.NextSecond;
        }

        _timeText.Value = Language.GetText("IslandChampion.RankPanel.ChampionEnd");
        yield return MinuteInit();
        yield return ExtraOpen();
    }

    private IEnumerator MinuteInit()
    {
        yield return IslandChampionshipMgr.Instance.RequestBaseData(needShowErrorTips: true);
        yield return Init();
    }

    private IEnumerator Init()
    {
        if (_isInit) yield break;
        _loadingGo.SetActive(true);
        yield return IslandChampionshipMgr.Instance.RequestRankingData(requestImidiate: false);
        _loadingGo.SetActive(false);
        if (_isInit) yield break; // the refresh at the last minute has filled the list meanwhile
        if (_data.RankDataList.Count == 0)
        {
            TopTip.Show(Language.GetText("IslandChampion.RankPanel.RankError"));
            Close();
            yield break;
        }

        _isInit = true;
        _selfRankItem.Node.SetActive(true);
        _selfRankItem.Init(_data.SelfRankData, TapShowItemAction);
        _stages.SetItems();
        RebuidVList();
        ShowHideSelfRankItem(default);
        Run(ExtraOpen());
    }

    /// <summary>A last row that the floating one would hide gets room below it.</summary>
    private void RebuidVList()
    {
        int rows = _data.RankDataList.Count;
        _rankVList.Rebuild(rows + (rows - ItemCountPreView >= _data.Rank ? 1 : 0));
        _rankVList.scrollRect.VerticalPosition = 1;
    }

    private IEnumerator ExtraOpen()
    {
        IslandChampionshipMgr manager = IslandChampionshipMgr.Instance;
        if (manager.ChampionshipStatus != IslandChampionshipStatus.FinishReward || !manager.HasReward) yield break;
        yield return Wait.Seconds(0.5f);
        if (_isRewardOffered) yield break;
        _isRewardOffered = true;
        UIManager.Open(WinID.IslandChampionRewardPanel);
    }

    private int GetItemPrefabIndex(int index) => index < _data.RankDataList.Count ? RankRow : Spacer;

    private void RequestItem(VirtualListItem item)
    {
        if (item.Index < _data.RankDataList.Count)
            item.Node.Require<IslandChampionshipRankItem>().Init(_data.RankDataList[item.Index], TapShowItemAction);
    }

    private void ShowHideSelfRankItem(Vector2 scrollPosition)
    {
        if (!_isInit) return;
        float scrolled = _rankVList.scrollRect.Content!.Rect!.AnchoredPosition.Y;
        float foot = _data.Rank * ItemHeight;
        _selfRankItem.Node.SetActive(foot < scrolled || foot > scrolled + _viewTrans.Height);
    }

    private void TapShowItemAction(Vector3 position, int subKey) => _tapShowItem.ShowCardBox(_descTipsText, position, subKey);
}
