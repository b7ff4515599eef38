namespace Tidewarden.Client;

/// <summary>The day's chest; it goes once the player has signed in.</summary>
public sealed class UnionSignPanel : Component
{
    [Bound] private Button _signBtn = null!;
    [Bound] private Node _container = null!;
    [Bound] private Skeleton _boxAnimator = null!;

    private UnionSign? _unionSign;

    public void Init()
    {
        _unionSign = UnionManager.Instance.GetUnionModel().GetUnionSign();
        OnUnionSignStateChanged(_unionSign.Sign);
    }

    public void OnUnionSignStateChanged(bool isSigned)
    {
        bool wasShown = _container.Active;
        _container.SetActive(!isSigned);
        if (!isSigned && !wasShown) _boxAnimator.Play("loop", loop: true);
    }

    protected override void Awake()
    {
        _signBtn.Clicked += RequestSign;
        _container.Require<Button>().Clicked += RequestSign; // the chest itself
        if (_unionSign is null) _container.SetActive(false);
    }

    private void RequestSign() => _unionSign?.RequestSign();
}

/// <summary>A bubble that explains something for a moment.</summary>
public sealed class UnionSpecialTips : Component
{
    private const float Seconds = 3;

    [Bound] private Text _descText = null!;
    [Bound] private Node _content = null!;

    private Routine? _hiding;

    public void Show(Node anchor, string message)
    {
        _content.SetActive(true);
        _hiding?.Stop();
        Node.Position = anchor.Position;
        _descText.Value = message;
        _hiding = Run(Utils.DelayInvoke(() => _content.SetActive(false), Seconds));
    }

    public void Hide()
    {
        _hiding?.Stop();
        _content.SetActive(false);
    }
}
