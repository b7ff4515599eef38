namespace Tidewarden.Client;

/// <summary>Looks now and then whether the particles at and below its node are over.</summary>
/// <param name="deed">The word for what is done then, for the error message about particles that loop and so are never over.</param>
public abstract class ParticleWatcher(int framesBetweenChecks, string deed) : Component
{
    private List<Particles> _particles = [];

    protected abstract void OnParticlesOver();

    protected override void Start()
    {
        _particles = Node.AllActiveBelow<Particles>();
        if (!_particles.Exists(static each => each.Loop)) return;
        Debug.LogError($"Loop particle can't be auto {deed}. Name: {Node.Name}");
        Enabled = false;
    }

    protected override void Update()
    {
        if (Time.Frame % framesBetweenChecks == 0 && !_particles.Exists(static each => each.IsAlive(withChildren: false)))
            OnParticlesOver();
    }
}

/// <summary>Destroys an effect when its particles are over.</summary>
public sealed class AutoDestoryParticle() : ParticleWatcher(9, "Destory")
{
    /// <summary>After so many seconds it goes in any case.</summary>
    [Bound] public float maxLifetime = 60;

    protected override void OnParticlesOver() => Node.Destroy();

    protected override void Start()
    {
        base.Start();
        Node.Destroy(maxLifetime);
    }
}

/// <summary>Switches an effect off when its particles are over, ready to be switched on again.</summary>
public sealed class AutoDeactiveParticle() : ParticleWatcher(29, "deactive")
{
    protected override void OnParticlesOver() => Node.SetActive(false);

    // What a closing window cuts off must not start again when the window is next opened.
    protected override void OnDisable()
    {
        if (!Node.ActiveInTree) Node.SetActive(false);
    }
}
