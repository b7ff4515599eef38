namespace Tidewarden.Client;

/// <summary>Tells what opens the function that a prize needs.</summary>
public sealed class UIRazurLotteryFucUnlockTipsPanel : UIWin<RazurFucunlockTipData>
{
    [Bound] private Button _closeBtn = null!, _confirmBtn = null!;
    [Bound] private Text _descText = null!;
    [Bound] private Image _icon = null!;

    /// <summary>For a pet, and for a skin.</summary>
    [Bound] private List<Sprite> _fucIconList = [];

    protected override void OnAwake()
    {
        _closeBtn.Clicked += CloseWithoutParam;
        _confirmBtn.Clicked += CloseWithoutParam;
    }

    protected override void OnOpen(RazurFucunlockTipData tip)
    {
        _descText.Value = tip.Tips;
        _icon.Sprite = _fucIconList[tip.IsPet ? 0 : 1];
        _icon.SetNativeSize();
    }

    [WindowSample(WinID.UIRazurLotteryFucUnlockTipsPanel)]
    private static RazurFucunlockTipData Sample() => new(PropertyNames.Pet);
}
