namespace Tidewarden.Engine;

/// <summary>Multiplies the graphic on its node by two colours, from its top to its bottom.</summary>
public class Gradient : Component, IMeshEffect
{
    [Bound] public Color Top { get; set => Change(ref field, value); } = Color.White;

    [Bound] public Color Bottom { get; set => Change(ref field, value); } = Color.White;

    public void Modify(QuadMesh mesh)
    {
        float low = float.MaxValue, high = float.MinValue;
        foreach (ref QuadCorner corner in mesh.Corners)
            (low, high) = (MathF.Min(low, corner.Position.Y), MathF.Max(high, corner.Position.Y));
        foreach (ref QuadCorner corner in mesh.Corners)
            corner.Color *= Color.Lerp(Bottom, Top, Maths.InverseLerp(low, high, corner.Position.Y));
    }

    protected override void OnEnable() => Node.Get<Graphic>()?.MarkChanged();

    protected override void OnDisable() => Node.Get<Graphic>()?.MarkChanged();

    private void Change(ref Color color, Color value)
    {
        color = value;
        Node.Get<Graphic>()?.MarkChanged();
    }
}
