namespace Tidewarden.Client;

/// <summary>Lets the <see cref="Button3D"/> beside it react only while the game allows building.</summary>
public sealed class BuildButtonStateListener : Component
{
    private readonly Listeners _listeners = new();

    protected override void Awake()
    {
        var buttonSelf = Node.Require<Button3D>();
        buttonSelf.Enabled = GameStateMgr.Instance.BuildButtonEnabled;
        _listeners.On(GameStateMgr.Instance.BuildButtonEnabled, enabled => buttonSelf.Enabled = enabled);
    }

    protected override void OnDestroy() => _listeners.Clear();
}
