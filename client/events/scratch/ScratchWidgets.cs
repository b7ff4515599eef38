namespace Tidewarden.Client;

/// <summary>The card's multiplier. A tap explains it.</summary>
public sealed class ScratchMutipleUI : Component
{
    [Bound] private Text _showText = null!;
    [Bound] private Text _effectText = null!;
    [Bound] private Animator _anim = null!;

    public void SetNum(string text)
    {
        _showText.Value = text + "x";
        _effectText.Value = text + "x";
    }

    public void PlayAnimation(string trigger)
    {
        if (_anim.IsRunning) _anim.SetTrigger(trigger);
    }

    protected override void Awake() =>
        Node.Require<Button>().Clicked += static () => UIManager.Open(WinID.UIScratchCardMutipleTips);
}

/// <summary>The icon of a prize in a line of the news.</summary>
public sealed class ScratchReward : RichTextPrefabSetterBase
{
    [Bound] private Image _image = null!;

    public override void Init(object? obj)
    {
        base.Init(obj);
        if (obj is RewardDetailData reward) CoroutineProxy.Start(PropertyUtils.SetRewardIcon(_image, reward));
    }
}
