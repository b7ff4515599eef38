namespace Tidewarden.Client;

/// <summary>Shows the lottery's prizes, and lets the focus run round them to the one that was won.</summary>
public sealed class LotteryPanel : Component
{
    private const float FirstGap = 0.52f, FastestGap = 0.04f, SpeedUp = 0.7f, SlowDown = 1.17f, LeastLastGap = 0.3f, SlowestGap = 1;
    private const float CruiseSeconds = 3.5f, LastPause = 0.5f;
    private const int SlowDownAhead = 6;

    [Bound] private Template _itemTemplate = null!;

    private readonly List<LotteryItem> _itemList = [];
    private Node _transform = null!;
    private int _realRewardCount, _currentIndex;

    /// <summary>Prizes beyond the panel's places are left out.</summary>
    public void SetContent(RewardData reward, int specialItemIndex)
    {
        _realRewardCount = Math.Min(reward.RewardCount, _itemList.Count);
        if (_currentIndex >= _realRewardCount) _currentIndex = 0;
        FillItems(reward, specialItemIndex);
    }

    /// <summary>A routine. The callback hears whether there was such a prize.</summary>
    public IEnumerator PlayFocusMove(int targetIndex, Action<bool>? onMoveDone)
    {
        if (targetIndex < 0 || targetIndex >= _realRewardCount)
        {
            Debug.LogError($"Wrong targetIndex for LotteryPanel, with targetIndex = {targetIndex}, rewardCount = {_realRewardCount}");
            onMoveDone?.Invoke(false);
            yield break;
        }

        _itemList[_currentIndex].SetFocus(true);
        float startTime = Time.Now, gap = FirstGap;
        do
        {
            yield return MoveFocus(gap);
            gap *= SpeedUp;
        }
        while (gap > FastestGap);

        do
        {
            yield return MoveFocus(gap);
        }
        while (Time.Now - startTime < CruiseSeconds || _currentIndex != (targetIndex + SlowDownAhead) % _realRewardCount);

        while (_currentIndex != targetIndex || gap < LeastLastGap)
        {
            yield return MoveFocus(gap);
            gap = Math.Min(gap * SlowDown, SlowestGap);
        }

        yield return Wait.Seconds(LastPause);
        onMoveDone?.Invoke(true);
    }

    public IEnumerator MoveFocus(float gap)
    {
        yield return Wait.Seconds(gap);
        AudioPlayer.Play("olTimeItem.mp3");
        _itemList[_currentIndex].SetFocus(false);
        _currentIndex = (_currentIndex + 1) % _realRewardCount;
        _itemList[_currentIndex].SetFocus(true);
    }

    protected override void Awake()
    {
        _transform = Node;
        _currentIndex = 0;
        foreach (Node slot in _transform.Find("Items")!.Children)
            _itemList.Add(_itemTemplate.Instantiate<LotteryItem>(slot));
    }

    private void FillItems(RewardData reward, int specialItemIndex)
    {
        for (int i = _realRewardCount; i < _itemList.Count; i++) _itemList[i].HideItem();
        for (int i = 0; i < _realRewardCount; i++)
            _itemList[i].SetItem(reward.GetRewardByIndex(i), i == specialItemIndex);
    }
}

/// <summary>One prize of the lottery.</summary>
public sealed class LotteryItem : Component
{
    [Bound] private Node _normalItem = null!, _forcusItem = null!, _specialItem = null!, _specialReward = null!;
    [Bound] private RewardPreviewItem _rewardItem = null!;

    private Node _selfObject => Node;

    public void SetItem(RewardDetailData data, bool isSpecialReward)
    {
        _selfObject.SetActive(true);
        SetFocus(false);
        SetSpecialReward(isSpecialReward);
        _rewardItem.SetItem(data);
    }

    public void SetFocus(bool isFocus) => _forcusItem.SetActive(isFocus);

    public void SetSpecialReward(bool isSpecialReward)
    {
        _forcusItem.SetActive(false);
        _normalItem.SetActive(!isSpecialReward);
        _specialItem.SetActive(isSpecialReward);
        _specialReward.SetActive(isSpecialReward);
    }

    public void HideItem() => _selfObject.SetActive(false);
}
