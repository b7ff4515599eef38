namespace Tidewarden.Client;

/// <summary>The ticker: what others have made lately. A few lines stand there at once, and the others follow one by one.</summary>
public sealed class UIDiamondMakerMsgs : Component
{
    private const int FirstLines = 5;
    private const float ShortestGap = 4.5f, LongestGap = 5.5f, ScrollSeconds = 0.3f;

    private ScrollView _scroll = null!;
    private VirtualList _vList = null!;
    private Routine? _scrolling;
    private float _time;

    private static DiamondMakerMgr Mgr => DiamondMakerMgr.Instance;

    public void Init()
    {
        _vList.Rebuild(Math.Min(Mgr.MsgCount, FirstLines));
        _time = Time.Now;
        _scrolling?.Stop();
        _scrolling = Run(AutoScroll());
    }

    public void Clean() => _vList.ClearList();

    /// <summary>The player's own result follows the last line that is shown.</summary>
    public void Insert(int num)
    {
        Mgr.InsertFakeMsg(_vList.ItemCount, num);
        TryAddMsg();
    }

    protected override void Awake()
    {
        _scroll = Node.Require<ScrollView>();
        _vList = Node.Require<VirtualList>();
        _vList.OnRequestItem = row =>
        {
            DiamondMakerMgr.Message message = Mgr.GetMsg(row.Index);
            row.Node.Require<UIDiamondMakerMsg>().Init(message.ShortenNick, message.Num);
        };
    }

    private bool TryAddMsg()
    {
        if (_vList.ItemCount >= Mgr.MsgCount) return false;
        _time = Time.Now;
        _vList.AddItems(1);
        Tween.StopAll(_scroll);
        Tween.To(() => _scroll.VerticalPosition, position => _scroll.VerticalPosition = position, 0, ScrollSeconds).For(_scroll);
        return true;
    }

    private IEnumerator AutoScroll()
    {
        float gap = Chance.Show.Range(ShortestGap, LongestGap);
        do
        {
            while (Time.Now - _time <= gap) yield return null;
        }
        while (TryAddMsg());
    }
}

/// <summary>One line of the ticker.</summary>
public sealed class UIDiamondMakerMsg : Component
{
    [Bound] private Text _gain = null!;
    [Bound] private Text _num = null!;

    public void Init(string nick, int num)
    {
        _gain.Value = Language.GetText("UI.DiamondMaker.msg", nick);
        _num.Value = $"x{num}";
    }
}
