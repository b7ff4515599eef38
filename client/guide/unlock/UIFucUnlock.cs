namespace Tidewarden.Client;

/// <summary>Shows a function that is still locked, and what it takes. It opens with a function's id, or with none for the current one.</summary>
public sealed class UIFucUnlock : UIWin
{
    public const string RoleSlot = "juese", TextSlot = "wenzi";

    private const float MaskAlpha = 0.75f, TextDelay = 0.3f;

    [Bound] private Button _closeBtn = null!;
    [Bound] private Node _spineGo = null!;
    [Bound] private Text _unlockNameText = null!, _aboutText = null!;
    [Bound] private CanvasGroup _uiCanvas = null!;
    [Bound] private List<string> _animationList = [];
    [Bound] private UIUnlockStar _unlockStar = null!;
    [Bound] private ObjectCache _roleAssets = null!;

    private AttachSpriteToSpine _unlockAttacher = null!;
    private FucUnlockItemData _data = new();

    public bool IsLimitByStar => _data.LimitType == FucUnlockLimitType.Star;

    protected override void OnAwake()
    {
        _unlockAttacher = _spineGo.GetBelow<AttachSpriteToSpine>()!;
        _closeBtn.Clicked += CloseWithoutParam;
        SetMaskAlpha(MaskAlpha);
    }

    protected override void OnOpen(object? openParams)
    {
        FucUnlockMgr unlocks = FucUnlockMgr.Instance;
        if ((openParams as string ?? unlocks.CurFucUnlockItemData?.Id) is not { } id || !unlocks.IsFucNeedUnlockById(id))
        {
            Close();
            return;
        }

        _data = unlocks.GetUnlockDataById(id);
        _spineGo.SetActive(true);
        if (_roleAssets.GetSprite(id) is { } picture) _unlockAttacher.Attach(picture, RoleSlot);
        else _unlockAttacher.Dettach(RoleSlot);
        _unlockAttacher.PlayAnimationList(_animationList);
        SetSpirteAndText();
    }

    private void SetSpirteAndText()
    {
        ShowTexts(false);
        _unlockNameText.Value = _data.FunctionName;
        _aboutText.Value = _data.About;
        _unlockStar.Init(_data);
        StopRoutines();
        Run(UIShow());
    }

    private IEnumerator UIShow() => Utils.DelayInvoke(() => ShowTexts(true), TextDelay);

    private void ShowTexts(bool shown)
    {
        _uiCanvas.Node.SetActive(shown);
        _closeBtn.Node.SetActive(shown);
    }
}
