namespace Tidewarden.Client;

/// <summary>Which results of the wheel give medals, and how many.</summary>
public sealed class UIPassEventIntroduce : UIWin
{
    private const float ShowSeconds = 0.2f;

    [Bound] private Template _itemPrefab = null!;
    [Bound] private Node _rows = null!;

    private readonly List<PassEventIntroduceItem> _itemList = [];
    private Node _containerTrans = null!;

    protected override void OnAwake() => _containerTrans = Node.Find("Container")!;

    protected override void OnWinEnable()
    {
        Tween.StopAll(_containerTrans);
        _containerTrans.LocalScale = Vector3.Zero;
        _containerTrans.ScaleTo(1, ShowSeconds).Eased(Ease.OutBack);
    }

    protected override void OnOpen(object? openParams)
    {
        foreach ((int index, (string result, int medals)) in PassMgr.Instance.Data.ExpConfigData.Index())
        {
            if (index == _itemList.Count) _itemList.Add(_itemPrefab.Instantiate<PassEventIntroduceItem>(_rows));
            _itemList[index].SetItem(result, medals); // each time: another event may have taken the sector of help
        }
    }
}

/// <summary>One result of the wheel with its medals.</summary>
public sealed class PassEventIntroduceItem : Component
{
    [Bound] private Image _typeIconImage = null!;
    [Bound] private Text _descriptionText = null!;
    [Bound] private Text _scoreNumText = null!;

    public void SetItem(string eventType, int num)
    {
        SetActive(true);
        Vector3 scale = Vector3.One;
        _typeIconImage.Sprite = Wheel.Instance?.GetItemIconSprite(eventType, out scale);
        _typeIconImage.SetNativeSize();
        _typeIconImage.Node.LocalScale = scale;
        _descriptionText.Value = WheelMgr.GetSectorName(eventType, "UIPass.Event." + eventType);
        _scoreNumText.Value = $"{num}";
    }

    public void SetActive(bool isActive) => Node.SetActive(isActive);
}
