namespace Tidewarden.Engine;

/// <summary>Carries the children of its node along x, as the wind does clouds; one that leaves at one end comes back at the other.</summary>
public sealed class Drift : Component
{
    /// <summary>In units a second.</summary>
    [Bound] public float Speed { get; set; }

    /// <summary>How far to each side of the node they go.</summary>
    [Bound] public float Reach { get; set; } = 50;

    protected override void Update()
    {
        for (int i = 0; i < Node.Children.Count; i++)
        {
            Vector3 place = Node.Children[i].LocalPosition;
            Node.Children[i].LocalPosition = place with { X = MathF.IEEERemainder(place.X + Speed * Time.Delta, Reach * 2) };
        }
    }
}
