namespace Tidewarden.Client;

/// <summary>The page of a tab. One with a canvas of its own keeps running while it is hidden; any other is switched off.</summary>
public class TabSelectItem : Component
{
    private Canvas? _canvas;

    public bool Visible { get; set; }

    public virtual void Init() => _canvas = Node.Get<Canvas>();

    public virtual void Hide() => SetVisible(false);

    public virtual void Show() => SetVisible(true);

    private void SetVisible(bool visible)
    {
        if (_canvas is null) Node.SetActive(visible);
        else _canvas.Enabled = visible;
        Visible = visible;
    }
}
