namespace Tidewarden.Engine;

/// <summary>Smoke of solid puffs: the children of its node rise one after another, swell, grow pale and shrink away.</summary>
public sealed class Plume : Component
{
    /// <summary>Where a puff ends.</summary>
    [Bound] public Vector3 Top { get; set; } = new(0.5f, 2.4f, 0);

    [Bound] public float Seconds { get; set; } = 3;

    [Bound] public float LargestPuff { get; set; } = 0.55f;

    [Bound] public Color Fresh { get; set; } = Color.Hex(0x5B5168);

    [Bound] public Color Faded { get; set; } = Color.Hex(0xDDD5E6);

    protected override void OnEnable() => Update();

    protected override void Update()
    {
        int count = Node.Children.Count;
        for (int i = 0; i < count; i++)
        {
            Node puff = Node.Children[i];
            float age = (float)((Time.ExactNow / Seconds + (double)i / count) % 1);
            puff.LocalPosition = Top * new Vector3(age * age, age, age) + Vector3.UnitX * (MathF.Sin(i * 1.9f + age * 3) * 0.16f);
            puff.LocalScale = new Vector3(LargestPuff * float.Lerp(0.3f, 1.2f, age) * Math.Min(1, Math.Min(age * 10, (1 - age) * 5)));
            puff.Get<MeshRenderer>()?.Color = Color.Lerp(Fresh, Faded, age);
        }
    }
}
