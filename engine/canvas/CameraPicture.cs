namespace Tidewarden.Engine;

/// <summary>Has a camera draw into a picture of this node's size, and shows it: a 3D thing inside a card or a list.</summary>
public sealed class CameraPicture : Graphic
{
    private RenderTexture? _picture;

    /// <summary>Set it before switching the picture on, which stays empty without one.</summary>
    [Bound] public Camera? Camera { get; set; }

    /// <summary>Its camera has drawn since it was switched on, or never will for want of a window. Not every frame is drawn.</summary>
    public bool IsTaken => !GameWindow.IsOpen || _picture?.IsDrawn == true;

    protected override void OnEnable()
    {
        base.OnEnable();
        if (Camera is not { } camera) return;
        camera.Target = _picture = NewPicture();
        camera.Enabled = true;
    }

    protected override void OnDisable()
    {
        Camera?.Enabled = false;
        _picture?.Dispose();
    }

    protected override void Build(QuadMesh mesh)
    {
        if (_picture is not null) mesh.Add(Rect.Area, new Sprite(_picture), Color.White);
    }

    // Twice the points, which smooths its edges at the usual size of the window and keeps it sharp in a large one.
    private RenderTexture NewPicture() => new(Math.Max(1, (int)Rect.Width * 2), Math.Max(1, (int)Rect.Height * 2));
}
