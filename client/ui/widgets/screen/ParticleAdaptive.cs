namespace Tidewarden.Client;

/// <summary>Shrinks an effect that was made for a screen of 2 to 3 on one that is narrower.</summary>
public sealed class ParticleAdaptive : Component
{
    private const float ReferenceAspect = 2f / 3;

    [Bound] public Type type;
    [Bound] public bool AlsoScaleGameobject;

    public enum Type
    {
        Addaptive,

        /// <summary>Changes nothing on the screen, only the scale from which the scaler measures its next change.</summary>
        MatchWidth,
        none,
    }

    protected override void Awake()
    {
        if (type == Type.none) return;
        var scaler = Node.GetOrAdd<ParticleScaler>();
        float ratio = Utils.GetResolution().X / Utils.GetResolution().Y / ReferenceAspect;
        if (type == Type.MatchWidth)
        {
            scaler.particleScale *= ratio;
            return;
        }

        scaler.alsoScaleGameobject = AlsoScaleGameobject;
        scaler.ChangeScale(ratio > 1 ? 1 : ratio * scaler.particleScale);
    }
}
