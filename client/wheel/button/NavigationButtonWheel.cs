namespace Tidewarden.Client;

/// <summary>
/// The wheel page's button in the bottom bar. The spin button and the bet rise from it, and so lie above the cover that locks the
/// pages during a spin.
/// </summary>
public sealed class NavigationButtonWheel : NavigationButtonBase
{
    /// <summary>By then the clip has ended, and the tabs have their widths.</summary>
    private const float SettleSeconds = 0.45f;

    private Image _iconSelect = null!;
    private Node _iconContainer = null!;
    private WheelButtonNew _wheelButton = null!;
    private Routine? _settling;

    /// <summary>For the clip's event.</summary>
    public void OnActiveAniComplete() => ShowSelecIcon(false);

    /// <summary>For the clip's event.</summary>
    public void OnDeactiveAniComplete() => ShowSelecIcon(true);

    protected override void InitOperation()
    {
        Node container = Node.Find("Container")!;
        container.Require<CanvasGroup>("BetBtnContainer").Alpha = 0;
        container.Require<CanvasGroup>("WheelButtonContainer").Alpha = 0;
        _wheelButton = container.Require<WheelButtonNew>("WheelButtonContainer/WheelButton");
        _iconContainer = container.Find("IconContainer")!;
        _icon = _iconContainer.Require<Image>("Icon_normal");
        _iconSelect = _iconContainer.Require<Image>("Icon_select");
    }

    protected override void Start()
    {
        RegisterEnergyTarget();
        Listeners.On(EventNames.OnSelectedPageChange, () =>
        {
            _settling?.Stop();
            _settling = Run(Utils.DelayInvoke(RegisterEnergyTarget, SettleSeconds));
        });
    }

    protected override void ExitSelectExtraHandle() => _iconContainer.SetActive(true);

    /// <summary>Collected energy flies to the counter on the spin button, or on the other pages to the tab, which lies elsewhere on each of them.</summary>
    private void RegisterEnergyTarget() => RewardCollectEffect.RegisterTarget(PropertyNames.Energy, Node.Find("EffectTrans")!);

    private void ShowSelecIcon(bool show)
    {
        _iconContainer.SetActive(show);
        _iconSelect.Node.SetActive(show);
        _wheelButton.ShowIcon(!show);
    }
}
