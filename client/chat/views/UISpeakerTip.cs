namespace Tidewarden.Client;

/// <summary>Tells of loudspeakers when the chat opens: three times, or until the player has confirmed it.</summary>
public sealed class UISpeakerTip : Component
{
    private static readonly OnDemand<UISpeakerTip> _tip = new("MyFriends/UI_SpeakerTip");

    [Bound] private Popup _popUp = null!;
    [Bound] private Button _confirm = null!;
    [Bound] private Button _close = null!;
    [Bound] private Text _btn = null!;
    [Bound] private Toggle _toggle = null!;

    public static bool IsShown => _tip.Instance is { _popUp.visible: true };

    internal static bool IsInFront => IsShown && PointerCast.Reaches(_tip.Instance!._confirm.Node);

    /// <summary>A routine.</summary>
    public static IEnumerator ShowTip()
    {
        if (!MyChatMgr.Instance.CanShowSpeakerTip) yield break;
        yield return Initialize();
        if (_tip.Instance is not { _popUp.visible: false } tip) yield break;
        CoroutineProxy.Start(tip._popUp.Show());
        EventCenter.Invoke(EventNames.OpenWindow, new BackInfo(tip.Node.Name) { close = tip.HidePanel });
        tip._btn.Value = Language.GetText("UI.Speaker.Confirm");
        tip._toggle.SetSilently(false);
        MyChatMgr.Instance.SpeakerTipCount++;
    }

    public static void HideTip()
    {
        if (IsShown) _tip.Instance!.HidePanel();
    }

    /// <summary>For Enter, which the field under the tip gets. False when there is none.</summary>
    internal static bool Confirm()
    {
        if (!IsShown) return false;
        if (Time.Now - _tip.Instance!._popUp.FacesPlayerSince >= EnterKey.SecondsToSee) _tip.Instance.OnBtnClick();
        return true;
    }

    public void HidePanel()
    {
        CoroutineProxy.Start(_popUp.Hide());
        EventCenter.Invoke(EventNames.CloseWindow, new BackInfo(Node.Name));
    }

    protected override void Awake()
    {
        _confirm.Clicked += OnBtnClick;
        _close.Clicked += HidePanel;
    }

    private static IEnumerator Initialize() => _tip.Make();

    private void OnBtnClick()
    {
        MyChatMgr.Instance.SpeakerTipCount = MyChatMgr.MostSpeakerTips;
        HidePanel();
    }
}
