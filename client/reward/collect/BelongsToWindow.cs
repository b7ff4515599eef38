namespace Tidewarden.Client;

/// <summary>
/// For what a window puts into <see cref="AboveUI"/>. It goes out of sight while a dialog covers that window, or it would lie on the dialog's
/// words and buttons. Without a window any dialog covers it, unless a guide points the way.
/// It only changes its layer, so its clips and routines go on.
/// </summary>
public sealed class BelongsToWindow : Component
{
    [Bound] private WinID _window;

    private bool _isCovered;

    protected override void LateUpdate()
    {
        if (UIManager.Instance is not { } windows) return;
        bool isCovered = windows.IsCovered(_window) && (_window != WinID.None || !GuideMgr.Instance.IsGuideing);
        if (isCovered == _isCovered) return;
        _isCovered = isCovered;
        Node.SetBranchLayer(Layers.Of(_isCovered ? "Unseen" : "AboveUI"));
    }
}
