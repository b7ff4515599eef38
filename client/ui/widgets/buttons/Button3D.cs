namespace Tidewarden.Client;

/// <summary>A button on a thing in the scene. Whoever casts the pointer into the scene calls its handlers; disabled, it ignores them.</summary>
public sealed class Button3D : Component
{
    private const string POINTER_DOWN = "PointerDown", POINTER_UP = "PointerUp", Anim_Click = "Pressed";

    public event Action? OnPointerDown;
    public event Action? OnPointerUp;
    public event Action? OnClick;

    public void HandlePointerDown() => Handle(POINTER_DOWN, OnPointerDown);

    public void HandlePointerUp() => Handle(POINTER_UP, OnPointerUp);

    public void HandleClick()
    {
        if (Handle(Anim_Click, OnClick)) AudioPlayer.Play("UIClick.mp3");
    }

    private bool Handle(string trigger, Action? listeners)
    {
        if (!Enabled) return false;
        if (Node.Get<Animator>() is { } animator && animator.HasParameter(trigger)) animator.SetTrigger(trigger);
        listeners?.Invoke();
        return true;
    }
}
