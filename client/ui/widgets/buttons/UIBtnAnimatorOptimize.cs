namespace Tidewarden.Client;

/// <summary>Switches a button's animator off while the button rests. It leaves alone all but a "Button" animator on its own node.</summary>
public sealed class UIBtnAnimatorOptimize : Component, IPointerDownHandler, IPointerUpHandler
{
    private const string GraphName = "Button", Resting = "Normal", Pressed = "Pressed";

    /// <summary>Unless named, the first on the node or below it.</summary>
    [Bound] public Animator? ani;

    private string? _animatorName;
    private bool _isPointerDown;

    public void EnableAnimator()
    {
        ani?.Enabled = true;
        ani?.SetTrigger(Pressed);
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        EnableAnimator();
        _isPointerDown = true;
    }

    public void OnPointerUp(PointerEvent pointer) => _isPointerDown = false;

    protected override void Awake() => ani ??= Node.GetBelow<Animator>();

    protected override void Update()
    {
        if (ani is null) return;
        if (ani.Enabled) _animatorName ??= NameOf(ani);
        if (ani.Node != Node || _animatorName != GraphName) ani = null;
        else if (!_isPointerDown && ani.State == Resting) ani.Enabled = false;
    }

    private static string NameOf(Animator animator)
    {
        if (animator.Graph is null) Debug.LogError("runtimeAnimatorController is Null : " + animator.Node.Name);
        return Path.GetFileName(animator.Graph?.Name) ?? "";
    }
}
