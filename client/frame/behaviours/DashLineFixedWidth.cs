namespace Tidewarden.Client;

/// <summary>Keeps a stretched, tiled line a whole number of dashes wide, in the middle of its parent.</summary>
public sealed class DashLineFixedWidth : Component
{
    private float _offsetWidth, _imageWidth, _width;

    protected override void Start()
    {
        _offsetWidth = Rect.OffsetMin.X - Rect.OffsetMax.X;
        _imageWidth = Node.Require<Image>().NativeSize.X;
    }

    protected override void Update()
    {
        if (Node.Parent?.Rect is not { } parent || parent.Width == _width || _imageWidth <= 0) return;
        _width = parent.Width;
        float inset = (_width - MathF.Ceiling((_width - _offsetWidth) / _imageWidth) * _imageWidth) / 2;
        Rect.SetOffsets(Rect.OffsetMin with { X = inset }, Rect.OffsetMax with { X = -inset });
    }
}
