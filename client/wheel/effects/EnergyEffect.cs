namespace Tidewarden.Client;

/// <summary>A win of energy: a bolt charges up over the wheel and pours into the spin button.</summary>
internal sealed class EnergyEffect
{
    private const float ChargeSeconds = 2.9f;
    private const float PourSeconds = 1;

    [Bound] private Template _effectPrefab = null!;
    [Bound] private Node _stage = null!;

    private Node _effectGO = null!;
    private Routine? _hide;

    public static IEnumerator ShowGainEnergyText(int count, int multiple) => WheelButtonEnergy.ShowGainEnergyTips(count * multiple);

    public void Make() => _effectGO = _effectPrefab.Instantiate(_stage, active: false);

    public IEnumerator Show(Component runner, Wheel.ResultInfo result)
    {
        // In fast auto play the last win's tip may still be running, and would hide this one with it.
        _hide?.Stop();
        _effectGO.GetBelow<WheelLocalizationText>()!.SetContent(result.TargetItem, result.Multiple);
        _effectGO.Restart();
        AudioPlayer.Play("WheelWinSpins.mp3");
        yield return Wait.Seconds(ChargeSeconds + PourSeconds);

        Global.userData.Energy.ResumeValueOnShow();
        _hide = runner.Run(Hide(_effectGO, (int)result.TargetItem.value, result.Multiple));
    }

    private static IEnumerator Hide(Node effect, int count, int multiple)
    {
        yield return ShowGainEnergyText(count, multiple);
        effect.SetActive(false);
    }
}
