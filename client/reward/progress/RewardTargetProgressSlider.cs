namespace Tidewarden.Client;

public enum TargetSliderType
{
    /// <summary>One of the others, chosen at the first layout.</summary>
    Auto,

    /// <summary>Markers and fill go by the value.</summary>
    DivideWithSameDensity,

    /// <summary>Every target gets the same stretch of the bar.</summary>
    DivideWithSameDistance,
}

/// <summary>The progress bar of an event, with a marker for each of its rewards.</summary>
public sealed class RewardTargetProgressSlider : Component
{
    private const float FillSeconds = 0.8f;

    // With the first target nearer to the origin than this, markers that go by their values would crowd there.
    private const float LeastFirstShare = 0.25f;

    [Bound] private TargetSliderType _sliderType;
    [Bound] private bool _showOriginItem = false;
    [Bound] private UIFillSlicedImage _progressSlicedImage = null!;

    /// <summary>The marker at the origin, of which all others are copies.</summary>
    [Bound] private Node _originItemGO = null!;

    /// <summary>As long as the bar, with its pivot at the origin.</summary>
    [Bound] private Rect _itemParentTrans = null!;

    /// <summary>Above 0, no marker stands further out than this.</summary>
    [Bound] private float _endPointMaxPos = -1;

    private readonly List<Node> _itemGoList = [];
    private readonly List<RewardTargetData> _targetDataList = [];
    private Action<Node, int>? _setItemAction;
    private Tween? _tween;

    public Node OriginItemGO => _originItemGO;

    /// <summary>It passes 1 when the bar goes by the value and the last target is outdone.</summary>
    public float SliderValue => _progressSlicedImage.sliceFillAmount;

    private bool IsHorizontal => _progressSlicedImage.sliceFillMethod == UIFillSlicedImage.SliceFillMethod.Horizontal;

    private float LargestValue => _targetDataList is [.., { Value: > 0 } last] ? last.Value : 1;

    /// <param name="setItemAction">Fills a marker. Its index counts the targets by ascending value.</param>
    /// <param name="initGoStatus">Whether the markers are switched on.</param>
    public void Init(IEnumerable<RewardTargetData> targets, Action<Node, int>? setItemAction, bool initGoStatus)
    {
        foreach (Node marker in _itemGoList) marker.Destroy();
        _itemGoList.Clear();
        _targetDataList.Clear();
        _targetDataList.AddRange(targets.Order(Comparer<RewardTargetData>.Create(RewardTargetData.SortByValue)));
        _setItemAction = setItemAction;
        if (_targetDataList.Count > 0) LayOutMarkers(initGoStatus);
        _originItemGO.SetActive(_showOriginItem);
    }

    public void SetValue(int currentValue, bool showAni)
    {
        float fill = _sliderType switch
        {
            TargetSliderType.DivideWithSameDistance => EvenFill(currentValue),
            TargetSliderType.DivideWithSameDensity => currentValue / LargestValue,
            _ => 0,
        };
        _tween?.Stop();
        if (showAni)
            _tween = Tween.To(SliderValue, fill, FillSeconds, amount => _progressSlicedImage.sliceFillAmount = amount).For(this);
        else _progressSlicedImage.sliceFillAmount = fill;
    }

    public void RefreshItems()
    {
        for (int i = 0; i < _itemGoList.Count; i++) _setItemAction?.Invoke(_itemGoList[i], i);
    }

    public void ShowHideItems(bool show)
    {
        foreach (Node marker in _itemGoList) marker.SetActive(show);
    }

    public List<Node> GetItemGoList() => _itemGoList;

    /// <summary>Null changes nothing.</summary>
    public void SetSliceImageSprite(Sprite? sprite) => _progressSlicedImage.Sprite = sprite ?? _progressSlicedImage.Sprite;

    private void LayOutMarkers(bool active)
    {
        if (_sliderType == TargetSliderType.Auto)
        {
            bool spread = _targetDataList[0].Value / LargestValue > LeastFirstShare;
            _sliderType = spread ? TargetSliderType.DivideWithSameDensity : TargetSliderType.DivideWithSameDistance;
        }

        float length = IsHorizontal ? _itemParentTrans.Width : _itemParentTrans.Height;
        for (int i = 0; i < _targetDataList.Count; i++)
        {
            bool byValue = _sliderType == TargetSliderType.DivideWithSameDensity;
            float share = byValue ? _targetDataList[i].Value / LargestValue : (i + 1f) / _targetDataList.Count;
            float place = _endPointMaxPos > 0 ? Math.Min(length * share, _endPointMaxPos) : length * share;
            Node marker = _originItemGO.Copy(_itemParentTrans.Node);
            marker.SetActive(active);
            marker.LocalPosition = IsHorizontal ? new Vector3(place, marker.LocalPosition.Y, 0) : new Vector3(marker.LocalPosition.X, place, 0);
            _itemGoList.Add(marker);
            _setItemAction?.Invoke(marker, i);
        }
    }

    private float EvenFill(int value)
    {
        int reached = _targetDataList.Count(target => target.Value <= value);
        if (reached == _targetDataList.Count) return Math.Min(reached, 1);
        float previous = reached == 0 ? 0 : _targetDataList[reached - 1].Value;
        float span = _targetDataList[reached].Value - previous;
        float shareOfNext = span > 0 ? (value - previous) / span : 0;
        return (reached + shareOfNext) / _targetDataList.Count;
    }
}
