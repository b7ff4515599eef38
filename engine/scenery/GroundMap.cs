namespace Tidewarden.Engine;

/// <summary>
/// The picture from above from which the ground and the shallows below its node take shore and shadows. Every
/// <see cref="GroundShadow"/> below the parent of its node is laid over it, so things come and go without any light being worked out.
/// </summary>
public sealed class GroundMap : Component
{
    private const int Size = GroundPatch.MapPixels;

    private readonly List<GroundPatch> _shown = [], _wanted = [];
    private byte[]? _pixels;
    private Texture? _texture;
    private int _checkedInFrame = -1;

    /// <summary>The whole map without any <see cref="GroundShadow"/>. The land's own shadows are in it.</summary>
    [Bound] public GroundPatch Land { get; set; } = null!;

    public Texture Texture
    {
        get
        {
            if (_checkedInFrame != Time.Frame) Refresh();
            return _texture!;
        }
    }

    protected override void OnDestroy() => _texture?.Dispose();

    private void Refresh()
    {
        _checkedInFrame = Time.Frame;
        _wanted.Clear();
        GroundShadow.Gather(Node.Parent ?? Node, _wanted);
        bool same = _texture is not null && _wanted.Count == _shown.Count;
        for (int i = 0; same && i < _wanted.Count; i++) same = ReferenceEquals(_wanted[i], _shown[i]);
        if (same) return;

        _shown.Clear();
        _shown.AddRange(_wanted);
        _pixels ??= new byte[Size * Size * 4];
        _texture ??= Texture.FromPixels(Size, Size, _pixels);
        Array.Fill(_pixels, byte.MaxValue);
        Land.Darken(_pixels);
        foreach (GroundPatch patch in _shown) patch.Darken(_pixels);
        _texture.Write(0, 0, Size, Size, _pixels);
    }
}
