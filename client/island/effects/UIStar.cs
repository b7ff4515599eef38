namespace Tidewarden.Client;

/// <summary>Makes the text beside it show the player's stars, and bump when they change.</summary>
public sealed class UIStar : Component
{
    private const float BumpSeconds = 0.8f;

    private readonly Listeners _listeners = new();
    private Text _text = null!;
    private Animator? _animator;

    public void SetNum(bool withAnim)
    {
        _text.Value = Global.userData.Star.ValueText;
        if (!withAnim || _animator is null) return;
        _animator.Enabled = true;
        CancelCalls();
        After(BumpSeconds, Rest);
    }

    protected override void Awake()
    {
        _text = Node.Require<Text>();
        _animator = Node.Get<Animator>();
    }

    protected override void OnEnable()
    {
        Rest();
        SetNum(withAnim: false);
        _listeners.On(PropertyUtils.StarChangeEventName, () => SetNum(withAnim: true));
    }

    protected override void OnDisable() => _listeners.Clear();

    private void Rest()
    {
        _animator?.Enabled = false;
        Node.LocalScale = Vector3.One;
    }
}
