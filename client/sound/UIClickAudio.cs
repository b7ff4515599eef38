namespace Tidewarden.Client;

/// <summary>
/// Gives a button its sounds and tells the game of every press. A "Button" animator on the same node runs only from a press until
/// it has settled, so that a screen full of buttons costs nothing.
/// </summary>
public sealed class UIClickAudio : Component, IPointerDownHandler, IPointerUpHandler, IPointerEnterHandler, IPointerExitHandler
{
    private const string PressSound = "UIClick.mp3";
    private const string LeaveSound = "UIClickOn.mp3";

    [Bound] private bool _playAudio = true;
    private Animator? _animator;
    private Button? _button;
    private Vector3 _originalScale;
    private bool _isPointerDown;
    private string _animatorName = "";

    /// <summary>The name of the animator's graph, without its folders. Empty until the animator has been seen enabled.</summary>
    public string AnimatorName
    {
        get
        {
            if (_animatorName.Length > 0 || _animator is not { Enabled: true }) return _animatorName;
            if (_animator.Graph is { } graph) _animatorName = Path.GetFileName(graph.Name);
            else Log.Error("runtimeAnimatorController is Null : " + _animator.Node.Name);
            return _animatorName;
        }
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        EnableAnimator();
        _isPointerDown = true;
        PlayAudio(PressSound);
        EventCenter.Invoke(EventNames.OnButtonClick);
    }

    public void OnPointerUp(PointerEvent pointer) => _isPointerDown = false;

    public void OnPointerEnter(PointerEvent pointer)
    {
        if (_isPointerDown) PlayAudio(PressSound);
    }

    public void OnPointerExit(PointerEvent pointer)
    {
        if (_isPointerDown) PlayAudio(LeaveSound);
    }

    public void PlayAudio(string audioName)
    {
        if (_playAudio) AudioPlayer.Play(audioName);
    }

    public void EnableAnimator()
    {
        if (_animator is null || _button is not { Enabled: true, Interactable: true }) return;
        _animator.Enabled = true;
        if (_animator.HasParameter("Highlighted")) _animator.ResetTrigger("Highlighted");
        if (_animator.HasParameter("Pressed")) _animator.SetTrigger("Pressed");
    }

    protected override void Awake()
    {
        _animator = Node.GetBelow<Animator>();
        _button = Node.Get<Button>();
        _originalScale = Node.LocalScale;
    }

    // A button hidden under the finger never hears of the release.
    protected override void OnDisable() => _isPointerDown = false;

    protected override void Update()
    {
        if (_animator is null) return;
        if (AnimatorName != "Button" || _animator.Node != Node)
        {
            _animator = null;
        }
        else if (!_isPointerDown && _animator is { Enabled: true, State: "Normal" })
        {
            _animator.Enabled = false;
            Node.LocalScale = _originalScale;
        }
    }
}
