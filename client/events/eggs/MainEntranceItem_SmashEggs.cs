namespace Tidewarden.Client;

/// <summary>The eggs' entrance. It gives way under every hammer that lands on it.</summary>
public sealed class MainEntranceItem_SmashEggs : MainEntranceItem
{
    private const float BounceSeconds = 0.09f;

    [Bound] private Button _button = null!;

    private Tween? tweenSequence;

    protected override void OnItemAwake()
    {
        _button.Clicked += OnClick;
        _newFlagGO?.SetActive(false);
        _skin?.SetupSkin();
    }

    protected override void OnItemEnable() => Listeners.On(EventNames.GainOneHammer, Bounce);

    protected override void OnItemDisable()
    {
        tweenSequence?.Stop();
        Node.LocalScale = Vector3.One;
    }

    private void Bounce()
    {
        tweenSequence?.Stop();
        tweenSequence = Tween.Sequence()
            .Append(Node.ScaleTo(new Vector3(1.2f, 0.94f, 1), BounceSeconds).Eased(Ease.OutSine))
            .Append(Node.ScaleTo(1, BounceSeconds).Eased(Ease.OutSine))
            .Call(() => tweenSequence = null)
            .For(Node);
    }
}
