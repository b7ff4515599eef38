namespace Tidewarden.Client;

/// <summary>A window that only shows its template.</summary>
public sealed class UISimpleWin : UIWin
{
    [Bound] private Button? _closeButton = null;

    protected override void OnAwake() => _closeButton?.Clicked += CloseWithoutParam;
}
