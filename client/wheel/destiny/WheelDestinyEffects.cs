namespace Tidewarden.Client;

public interface IWheelDestinyEffectService
{
    /// <summary>A routine that ends when the reward has been shown.</summary>
    IEnumerator PlayEffect();
}

public sealed class WheelDestinyEffectMoney : IWheelDestinyEffectService
{
    public IEnumerator PlayEffect()
    {
        WheelDestinyMgr jackpot = WheelDestinyMgr.Instance;
        if (Wheel.Instance is { } wheel)
            yield return wheel.wheelEffect.PlayDestinyMoneyEffect(jackpot.GetRewardNum(), jackpot.GetRewardMultiple());
        Global.userData.Money.ResumeValueOnShow();
    }
}

/// <summary>A chest bursts open over the wheel, and its bolts dive into the spin button.</summary>
public sealed class WheelDestinyEffectEnergy : Component, IWheelDestinyEffectService
{
    private const float ShowSeconds = 1, ActionSeconds = 1.2f, DiveSeconds = 0.4f;

    /// <summary>All that is seen.</summary>
    [Bound] private Node _stage = null!;
    [Bound] private Skeleton _skeleton = null!;
    [Bound] private Text _amountText = null!;

    public IEnumerator PlayEffect()
    {
        int count = (int)WheelDestinyMgr.Instance.GetRewardNum();
        int multiple = WheelDestinyMgr.Instance.GetRewardMultiple();
        yield return Wait.EndOfFrame;
        _amountText.Value = "+" + Utils.FormatNum(count * multiple);
        _stage.SetActive(true);
        _skeleton.Fired += OnEvent;
        SkeletonPlay? burst = _skeleton.Play("animation");
        AudioPlayer.Play("Destiny_Tili_Show.mp3");
        yield return Wait.Seconds(ShowSeconds);
        AudioPlayer.Play("Destiny_Tili_Action.mp3");
        yield return Wait.Seconds(ActionSeconds);
        while (burst is { IsDone: false } && _skeleton.IsRunning) yield return null;

        Global.userData.Energy.ResumeValueOnShow();
        _stage.SetActive(false);
        if (Wheel.Instance is { } wheel) CoroutineProxy.Start(wheel.wheelEffect.ShowGainEnergyText(count, multiple));
    }

    protected override void Awake() => _stage.SetActive(false);

    private void OnEvent(MotionEvent fired)
    {
        if (fired.Name != "go_1") return;
        _skeleton.Node.MoveTo(_skeleton.Node.Position with { Y = WheelButtonNew.WheelButtonPosition.Y }, DiveSeconds).Eased(Ease.InOutSine);
    }
}
