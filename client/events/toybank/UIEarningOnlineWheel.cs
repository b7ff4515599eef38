namespace Tidewarden.Client;

/// <summary>The event's wheel of ten sectors. A clip spins the disc, while the node around it turns slowly to the sector that was drawn.</summary>
public sealed class UIEarningOnlineWheel : Component
{
    private const int s_itemCount = 10;
    private const float SectorAngle = 360f / s_itemCount, SpinSeconds = 8.6f;

    [Bound] private List<UIEarningrOnlineRotateItem> _rotateItems = [];
    [Bound] private Animator _wheelAnim = null!;
    [Bound] private Rect _pointerRect = null!;
    [Bound] private float _rotateTime0 = 2.5f, _rotateTime1 = 3.5f;
    [Bound] private float _pointerAngle = 10;
    [Bound] private float _pointerTime1Go = 0.14f, _pointerTime1Back = 0.05f, _pointerTime2Go = 0.05f, _pointerTime2Back = 0.01f;

    private Rect _rectTransform = null!;

    /// <summary>Sectors without an item are empty.</summary>
    public void InitItems(IReadOnlyList<EarningOnlineLottery.LotteryItem> items)
    {
        for (int i = 0; i < _rotateItems.Count; i++)
            _rotateItems[i].SetRewardItem(items.ElementAtOrDefault(i)?.Reward);
    }

    /// <param name="sector">From 1.</param>
    public void RotateToIndex(int sector, Action? callback)
    {
        Routine spin = Run(Rotate(sector is >= 1 and <= s_itemCount ? (sector - 1) * SectorAngle : 0, callback));
        Run(RewardCollectEffect.WaitFor(() => spin.IsDone));
    }

    /// <summary>A separator passes the pointer. The spin's animation calls it.</summary>
    public void PlayPointerNormalAnim() => PlayPointerAnim(_pointerTime1Go, _pointerTime1Back);

    /// <inheritdoc cref="PlayPointerNormalAnim"/>
    public void PlayPointerFastAnim() => PlayPointerAnim(_pointerTime2Go, _pointerTime2Back);

    protected override void Awake() => _rectTransform = Node.Rect!;

    private IEnumerator Rotate(float angle, Action? callback)
    {
        _wheelAnim.Enabled = true;
        _wheelAnim.SetTrigger("play");
        yield return Wait.Seconds(_rotateTime0);
        yield return _rectTransform.Node.RotateTo(new Vector3(0, 0, angle), _rotateTime1).Eased(Ease.Linear);
        yield return Wait.Seconds(SpinSeconds - _rotateTime0 - _rotateTime1);
        callback?.Invoke();
    }

    private void PlayPointerAnim(float goTime, float backTime)
    {
        AudioPlayer.Play("WheelRotateSlowdown.ogg");
        Node pointer = _pointerRect.Node;
        Tween.StopAll(pointer);
        pointer.RotateTo(new Vector3(0, 0, _pointerAngle), goTime).Eased(Ease.Linear)
            .OnComplete(() => pointer.RotateTo(Vector3.Zero, backTime).Eased(Ease.Linear));
    }
}

/// <summary>One sector.</summary>
public sealed class UIEarningrOnlineRotateItem : Component
{
    [Bound] private RewardPreviewItem _preview = null!;

    /// <summary>The mark of an empty sector.</summary>
    [Bound] private Node _noRewardText = null!;

    public void SetRewardItem(RewardDetailData? reward)
    {
        _preview.SetItem(reward);
        _noRewardText.SetActive(reward is null);
    }
}

/// <summary>The lamps around the wheel: neighbours always differ, and all change at each step.</summary>
public sealed class UIEarningOnlineWheelLight : Component
{
    private const float rotateLightGap = 0.2f, nomalLightGap = 0.5f;

    [Bound] private List<Image> _lightList = [];

    /// <summary>Two pictures that take turns.</summary>
    [Bound] private List<Sprite> _lightSprite = [];

    private Routine? _playing;
    private float _lightGap = nomalLightGap;

    public void SetRotateState(bool isRotating) => _lightGap = isRotating ? rotateLightGap : nomalLightGap;

    public void PlayLightAnim()
    {
        StopLightAnim();
        _playing = Run(PlayAnim());
    }

    public void StopLightAnim() => _playing?.Stop();

    /// <summary>A routine without an end.</summary>
    public IEnumerator PlayAnim()
    {
        for (int phase = 0; _lightSprite.Count >= 2; phase = 1 - phase)
        {
            for (int i = 0; i < _lightList.Count; i++)
                _lightList[i].Sprite = _lightSprite[i % 2 == 0 ? phase : 1 - phase];
            yield return Wait.Seconds(_lightGap);
        }
    }
}
