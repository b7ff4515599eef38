namespace Tidewarden.Client;

/// <summary>The ready-made lines: some for the captain, others for the rowers.</summary>
public sealed class UIUnionCompetitionUnionOrderComponent : Component
{
    [Bound] private CanvasGroup _contentGroup = null!;
    [Bound] private Node _listContent = null!;
    [Bound] private UIUnionCompetitionOrderItem _orderPrefabItem = null!;
    [Bound] private string _captainOrderKey = "UnionCompeititon.order.captain.msg";
    [Bound] private string _sailorOrderKey = "UnionCompeititon.order.sailor.msg";

    public string[] orderList = [];

    private readonly List<UIUnionCompetitionOrderItem> _items = [];
    private UnionCompetitionModelTeam? _myTeam;
    private bool _isCaptain;

    /// <summary>A routine.</summary>
    public IEnumerator Initialize(UnionCompetitionModel competitionModel)
    {
        yield return null;
        ResetTeamModel(competitionModel.GetMyTeam());
        Fill();
    }

    public void ResetTeamModel(UnionCompetitionModelTeam? myTeam)
    {
        _myTeam?.OnCaptainChangedEvent -= OnCaptainChanged;
        _myTeam = myTeam;
        _myTeam?.OnCaptainChangedEvent += OnCaptainChanged;
        OnCaptainChanged();
    }

    public void Show(bool isShow) => _contentGroup.Node.SetActive(isShow);

    protected override void Awake() => _orderPrefabItem.Node.SetActive(false);

    protected override void OnDestroy() => _myTeam?.OnCaptainChangedEvent -= OnCaptainChanged;

    private void OnCaptainChanged()
    {
        if (UnionCompetitionUtil.IsMeCaptain(_myTeam) != _isCaptain) Fill();
    }

    private void Fill()
    {
        _isCaptain = UnionCompetitionUtil.IsMeCaptain(_myTeam);
        orderList = Language.GetArray(_isCaptain ? _captainOrderKey : _sailorOrderKey);
        for (int i = 0; i < orderList.Length; i++)
            MapUtil.DuplicateItem(_items, _orderPrefabItem, i).Init(orderList[i]);
        for (int i = orderList.Length; i < _items.Count; i++) _items[i].Node.SetActive(false);
        Layout.RebuildNow(_listContent);
    }
}
