namespace Tidewarden.Client;

/// <summary>Writes seconds that are left into a text once a second, without garbage: the shop runs on behind the wheel.</summary>
public abstract class ShopClock : Component
{
    private Text? _text;
    private string _before = "", _after = "";
    private int _shownSeconds;

    public abstract int RemainTime { get; }

    /// <param name="pattern">With "{0}" where the time goes.</param>
    protected void StartCounting(Text text, string pattern)
    {
        _text = text;
        _shownSeconds = -1;
        (_before, _after) = pattern.Split("{0}") is [var before, var after] ? (before, after) : ("", "");
        if (IsRunning) Update();
    }

    protected abstract void OnRunOut();

    protected override void Update()
    {
        int seconds = _text is null ? _shownSeconds : RemainTime;
        if (seconds == _shownSeconds) return;
        _shownSeconds = seconds;
        if (seconds < 1)
        {
            _text = null;
            ProductMgr.Instance.CleanSendAndDis();
            OnRunOut();
            return;
        }

        Span<char> line = stackalloc char[_before.Length + TimeTexts.LongestHMS + _after.Length];
        ReadOnlySpan<char> time = Utils.SecondToHMS(seconds, stackalloc char[TimeTexts.LongestHMS]);
        line.TryWrite($"{_before}{time}{_after}", out int length);
        _text!.SetValue(line[..length]);
    }
}

/// <summary>The time that a sale still runs, on a quick purchase. Without a sale it hides.</summary>
public sealed class UIShopGroupCountDown : ShopClock
{
    [Bound] private Text _text = null!;

    private ShopGroupType _type;
    private Action? _callBack;

    public override int RemainTime => ProductMgr.Instance?.GetExpireTime(_type) ?? 0;

    public void Init(ShopListItem item, Action? finishCallBack, bool format)
    {
        if (item.Discount > 0 || item.SendNum > 0) Init(item.GroupType, finishCallBack, format);
        else Node.SetActive(false);
    }

    /// <param name="format">With words around the time.</param>
    public void Init(ShopGroupType group, Action? finishCallBack, bool format)
    {
        _type = group;
        _callBack = finishCallBack;
        Node.SetActive(RemainTime > 0);
        if (Node.Active) StartCounting(_text, format ? Language.GetText("UI.Shop.countdownDis") : "{0}");
    }

    protected override void OnRunOut()
    {
        _callBack?.Invoke();
        Node.SetActive(false);
    }
}
