namespace Tidewarden.Client;

/// <summary>The pass's entrance. Medals fly here from the wheel, and its panel then slides out and counts them.</summary>
public sealed class MainEntranceItem_Pass : MainEntranceItem_Normal
{
    private const float BounceSeconds = 0.09f;

    private Tween? _tweenSequence;

    public void PlayReceiveAction()
    {
        AudioPlayer.Play("WheelEventHit.mp3");
        _skin?.SetupSkin();
        _tweenSequence?.Stop();
        _tweenSequence = Tween.Sequence()
            .Append(Node.ScaleTo(new Vector3(1.2f, 0.94f, 1), BounceSeconds).Eased(Ease.OutSine))
            .Append(Node.ScaleTo(1, BounceSeconds).Eased(Ease.OutSine));
    }

    public void ShowProgressAnimat() => AttachPointTrans?.GetBelow<MainEntrancePassProgress>()?.ShowProgressAnimat(null);

    protected override void OnItemAwake()
    {
        base.OnItemAwake();
        _button.Clicked -= OnClick;
        _button.Clicked += OnButtonClick;
    }

    private void OnButtonClick()
    {
        if (Data is { LeftSecond: > 0 })
        {
            OnClick();
            return;
        }

        TopTip.Show(Language.GetText("UIPass.ActEnd"));
        Node.SetActive(false);
    }
}
