namespace Tidewarden.Client;

/// <summary>A bar: a sliced picture cut off at a share of its length, so that the end it grows from keeps its shape.</summary>
public sealed class UIFillSlicedImage : Image
{
    public enum SliceFillMethod { Horizontal, Vertical }

    /// <summary>From the left or lower edge. It keeps a value beyond 0 and 1, and draws it as empty or full.</summary>
    [Bound]
    public float sliceFillAmount
    {
        get => Fill is 0 or 1 && Maths.Clamp01(field) == Fill ? field : Fill;
        set => Fill = field = value;
    } = 1;

    [Bound]
    public SliceFillMethod sliceFillMethod
    {
        get => FillFrom == FillFrom.Bottom ? SliceFillMethod.Vertical : SliceFillMethod.Horizontal;
        set => FillFrom = value == SliceFillMethod.Vertical ? FillFrom.Bottom : FillFrom.Left;
    }
}
