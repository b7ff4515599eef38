namespace Tidewarden.Client;

/// <summary>The store's page: the shopkeeper with his sayings, and the goods.</summary>
public sealed class UnionStorePanel : TabSelectItem
{
    private const float FillDelay = 0.1f, RowDelay = 0.05f;

    private readonly Listeners _listeners = new();
    private readonly List<string> _wordsList = [];

    [Bound] private Node _contentTrans = null!, _topContainer = null!;
    [Bound] private Template _propItem = null!, _dialoguePrefab = null!, _selfContributionPrefab = null!;
    [Bound] private Button _omarBtn = null!;

    private List<UnionStoreProperty> _propertyList = [];
    private UnionStore _store = null!;
    private UnionInformation? _information;
    private UIUnionDialogue _dialogue = null!;
    private Routine? _filling;

    /// <summary>-1 while the bubble is closed.</summary>
    private int _wordIndex;
    private bool _isPlayAni, _hasOpen;

    public override void Init()
    {
        base.Init();
        var own = _selfContributionPrefab.Instantiate<UIUnionSelfContribution>(_topContainer.Find("TopContainer/ContributionContainer")!);
        own.SetDescText("ui.unionstore.selfContributionDesc");
        _dialogue = _dialoguePrefab.Instantiate<UIUnionDialogue>(_topContainer.Find("TopContainer/DialogueContainer")!);
        _omarBtn.Clicked += PlayDialogueAni;
        _wordsList.AddRange(Language.GetArray("ui.unionOmarWords"));
    }

    public override void Show()
    {
        base.Show();
        Forget();
        _store = UnionManager.Instance.GetUnionModel().GetUnionStore();
        _store.OnGoodsDataGetFinishEvent += OnGoodsDataGetFinish;
        _information = UnionManager.Instance.GetUnionModel().GetUnionInfomation();
        _information.OnMyUnionInfoChangedEvent += RefreshGoods;
        _store.RequestStoreData();
        Fill(_store.GetUnionStorePropertyList());
        _wordIndex = 0;
        _isPlayAni = false;
        _hasOpen = true;
        _dialogue.ShowDialog(UnionData.Instance.IsLvUpFirstEnterStore() ? Language.GetText("ui.unionstore.levelup.omarWords") : WordAt(0));
        _listeners.On(EventNames.NewDays, _store.RequestStoreData); // each week the limits begin anew
        _listeners.On(EventNames.UnionStroePropSoldOut, () =>
        {
            if (!_isPlayAni)
                ShowTips(Language.GetText("ui.unionstore.goodsSoldout.tips"), hideTween: true, showTween: true);
        });
    }

    public override void Hide()
    {
        foreach (Node row in _contentTrans.Children) row.SetActive(false);
        base.Hide();
        Forget();
        if (_hasOpen && UnionData.Instance.IsLvUpFirstEnterStore())
            UserPrefs.SetInt(PrefsKeys.UnionLvUpEnterStoreFirst, 0);
        _hasOpen = false;
    }

    protected override void OnDestroy() => Forget();

    private string WordAt(int index) => _wordsList.ElementAtOrDefault(index) ?? "";

    private void Forget()
    {
        _listeners.Clear();
        _store?.OnGoodsDataGetFinishEvent -= OnGoodsDataGetFinish;
        _information?.OnMyUnionInfoChangedEvent -= RefreshGoods;
        StopRoutines();
    }

    private void RefreshGoods()
    {
        foreach (Node row in _contentTrans.Children)
            if (row.Active) row.Require<UnionStorePropItem>().Refresh();
    }

    private void OnGoodsDataGetFinish(List<UnionStoreProperty> goods) => Fill(goods);

    private void Fill(List<UnionStoreProperty> goods)
    {
        _filling?.Stop();
        _filling = Run(InitList(goods));
    }

    private IEnumerator InitList(List<UnionStoreProperty> goods)
    {
        _propertyList = goods;
        yield return Wait.Seconds(FillDelay);
        for (int i = 0; i < _propertyList.Count; i++)
        {
            Node row = i < _contentTrans.Children.Count ? _contentTrans.Children[i] : _propItem.Instantiate(_contentTrans);
            row.SetActive(true);
            row.Require<UnionStorePropItem>().InitData(_store, _propertyList[i]);
            yield return Wait.Seconds(RowDelay);
        }

        for (int i = _propertyList.Count; i < _contentTrans.Children.Count; i++)
            _contentTrans.Children[i].SetActive(false);
    }

    private void ShowTips(string text, bool hideTween, bool showTween)
    {
        _isPlayAni = true;
        Run(Play());

        IEnumerator Play()
        {
            yield return _dialogue.PlayDialogueAni(text, hideTween, showTween);
            _isPlayAni = false;
        }
    }

    /// <summary>One saying after the other; then the bubble closes, and the next press begins again.</summary>
    private void PlayDialogueAni()
    {
        if (_isPlayAni) return;
        bool isOpen = _wordIndex != -1;
        _wordIndex++;
        if (_wordIndex < _wordsList.Count)
        {
            ShowTips(WordAt(_wordIndex), isOpen, showTween: true);
            return;
        }

        _wordIndex = -1;
        ShowTips(WordAt(0), isOpen, showTween: false);
    }
}
