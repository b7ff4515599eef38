namespace Tidewarden.Client;

/// <summary>Makes the button beside it a switch between two pictures. Its template shows the one for "on".</summary>
public sealed class SwapToggle : Component
{
    [Bound] public Sprite onSprite = null!;
    [Bound] public Sprite notOnSprite = null!;

    private Action? _listeners;

    public bool isOn
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Node.Require<Image>().Sprite = value ? onSprite : notOnSprite;
        }
    } = true;

    /// <summary>It is called after <see cref="isOn"/> has changed by a click.</summary>
    public void AddListener(Action action) => _listeners += action;

    public void RemoveListener(Action action) => _listeners -= action;

    protected override void Awake()
    {
        Node.Require<Button>().Clicked += () =>
        {
            isOn = !isOn;
            _listeners?.Invoke();
        };
    }
}
