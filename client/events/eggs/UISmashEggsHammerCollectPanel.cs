namespace Tidewarden.Client;

/// <summary>How many hammers are there, and what brings more.</summary>
[EndsWith(ActivityName.SmashEggs)]
public sealed class UISmashEggsHammerCollectPanel : UIWin
{
    [Bound] private Button _btnClose = null!;
    [Bound] private Button _btnCollect = null!;
    [Bound] private Button _btnRule = null!;
    [Bound] private VirtualList _vList = null!;
    [Bound] private UIFillSlicedImage _progressBar = null!;
    [Bound] private Text _progress = null!;
    [Bound] private Text _countdown = null!;
    [Bound] private Node _loading = null!;

    private SmashEggsData _smashEggsData = new();

    protected override void OnAwake()
    {
        _btnClose.Clicked += CloseWithoutParam;
        _btnCollect.Clicked += CloseWithoutParam;
        _btnRule.Clicked += () => CoroutineProxy.Start(UISimpleRuleWin.Show("SmashEggs.Rule.Tip"));
        _vList.OnRequestItem = RequestItem;
    }

    protected override void OnStart() => Global.Assets.loadingPrefab?.Instantiate(_loading);

    protected override void OnOpen(object? openParams)
    {
        if (openParams is SmashEggsData data) _smashEggsData = data;
        Run(InitUi());
    }

    [WindowSample(WinID.UISmashEggsHammerCollectPanel)]
    private static SmashEggsData Sample() => UISmashEggs.Sample();

    private IEnumerator InitUi()
    {
        _progressBar.sliceFillAmount = 0;
        _progress.Value = "";
        _countdown.Value = "";
        yield return null;
        _loading.SetActive(false);
        int held = _smashEggsData.CurHammerNum;
        int needed = _smashEggsData.PlayActNeedHammerNum;
        _progress.Value = $"{held}/{needed}";
        _progressBar.sliceFillAmount = needed > 0 ? Math.Min(1, held / (float)needed) : 0;
        _vList.Rebuild(_smashEggsData.GetConfigDataList().Count);
    }

    private void RequestItem(VirtualListItem row)
    {
        IReadOnlyList<SmashEggsConfigData> sources = _smashEggsData.GetConfigDataList();
        if (row.Index < sources.Count)
            row.Node.Require<UISmashEggsCollectHammerItem>().SetItemData(sources[row.Index], row.Index == sources.Count - 1);
    }
}

/// <summary>A result of the wheel, and the hammers that it brings.</summary>
public sealed class UISmashEggsCollectHammerItem : Component
{
    [Bound] private Image _eventIcon = null!;
    [Bound] private Image _line = null!;
    [Bound] private Text _eventName = null!;
    [Bound] private Text _propNum = null!;

    public void SetItemData(SmashEggsConfigData source, bool isLast)
    {
        Vector3 scale = Vector3.One;
        _eventIcon.Sprite = Wheel.Instance?.GetItemIconSprite(source.EventType, out scale);
        if (_eventIcon.Sprite is not null)
        {
            _eventIcon.SetNativeSize();
            _eventIcon.Node.LocalScale = scale;
        }

        _eventName.Value = source.EventTextKey == "" ? "" : WheelMgr.GetSectorName(source.EventType, source.EventTextKey);
        _propNum.Value = $"×{source.PropNum}";
        _line.Node.SetActive(!isLast);
    }
}
