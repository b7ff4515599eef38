namespace Tidewarden.Client;

/// <summary>The order slips on the stall.</summary>
public sealed class UIIndentMissionItems : Component
{
    [Bound] private Node _transItemContainer = null!;
    [Bound] private Template _goItemPref = null!;

    private readonly List<Node> _shown = [];
    private NodePool? _poolItem;

    public void Init(IndentMissionBatchData batch)
    {
        Node.SetActive(true);
        _poolItem ??= new NodePool(_goItemPref);
        foreach (Node slip in _shown) _poolItem.GiveBack(slip);
        _shown.Clear();
        for (int index = 0; index < batch.MissionCount; index++)
        {
            Node slip = _poolItem.Take(_transItemContainer);
            _shown.Add(slip);
            slip.SetAsLastSibling();
            slip.Require<UIIndentMissionItem>().Init(IndentMissionMgr.Instance.GetDataByIndex(index));
        }
    }

    public void Hide() => Node.SetActive(false);

    protected override void OnDestroy() => _poolItem?.Clear();
}

/// <summary>An order slip. A tap opens the order.</summary>
public sealed class UIIndentMissionItem : Component
{
    private static readonly Color ColorNotEnough = Color.Bytes(243, 10, 10), ColorReach = Color.Bytes(38, 220, 14);
    private static readonly Color OutlineNotEnough = Color.White, OutlineReach = Color.Bytes(8, 26, 60);

    [Bound] private Image _imgIcon = null!;
    [Bound] private Node _goDone = null!;

    /// <summary>What the number stands on.</summary>
    [Bound] private Node _plate = null!;
    [Bound] private Text _txtNum = null!;
    [Bound] private Button _btn = null!;

    private IndentMissionData _data = new();

    public void Init(IndentMissionData order)
    {
        _data = order;
        bool isDone = order.MissionStatus == IndentMissionData.Status.Done;
        _txtNum.Value = isDone ? "" : order.StringSchedule;
        bool isReached = order.MissionStatus == IndentMissionData.Status.Reach;
        _txtNum.Color = isReached ? ColorReach : ColorNotEnough;
        _txtNum.OutlineColor = isReached ? OutlineReach : OutlineNotEnough;
        _plate.SetActive(!isDone);
        _goDone.SetActive(isDone);
        _btn.Interactable = !isDone;
        Run(PropertyUtils.SetPropertyIcon(_imgIcon, PropertyNames.IndentProp, order.SubKey));
    }

    protected override void Awake() => _btn.Clicked += () => UIManager.Open(WinID.UIIndentMissionReward, _data);
}
