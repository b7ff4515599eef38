namespace Tidewarden.Client;

/// <summary>Makes an effect larger or smaller as a whole: the size, speed and weight of its particles and the width of its trails.</summary>
public sealed class ParticleScaler : Component
{
    [Bound] public float particleScale = 1;

    /// <summary>The node takes the scale too, and with it the places where particles are born.</summary>
    [Bound] public bool alsoScaleGameobject = true;

    /// <summary>A scale of 0 or less changes nothing.</summary>
    public void ChangeScale(float scale)
    {
        if (scale <= 0 || scale == particleScale) return;
        float ratio = particleScale > 0 ? scale / particleScale : scale;
        particleScale = scale;

        // Particles and trails are drawn at the scale of their node, which would make them grow twice.
        float undo = alsoScaleGameobject && Node.LocalScale.X > 0 ? Node.LocalScale.X / scale : 1;
        if (alsoScaleGameobject) Node.LocalScale = new Vector3(scale);

        foreach (Particles particles in Node.AllActiveBelow<Particles>())
        {
            particles.StartSpeed *= ratio;
            particles.StartSize *= ratio;
            particles.Gravity *= ratio;
            particles.PointSize *= undo;
        }

        foreach (Trail trail in Node.AllActiveBelow<Trail>())
        {
            trail.StartWidth *= ratio;
            trail.EndWidth *= ratio;
            trail.PointSize *= undo;
        }
    }
}
