namespace Tidewarden.Client;

/// <summary>Base of the managers that are components. Of two of one type, the later is the <see cref="Instance"/>.</summary>
public abstract class ComponentSingleton<T> : Component where T : ComponentSingleton<T>
{
    private static T? s_instance;

    /// <summary>
    /// Never makes one: null before the component is made and after it is destroyed. It is typed as present because nearly all
    /// callers live and die with the managers; one that may run outside a login writes <c>Instance?.</c>.
    /// </summary>
    public static T Instance => s_instance.Alive()!;

    /// <summary>Forgets data and flags. Called once before <see cref="OnAwake"/>, and by whoever wants a fresh start.</summary>
    public virtual void ClearDataAndStatus()
    {
    }

    protected virtual void OnAwake()
    {
    }

    protected sealed override void Awake()
    {
        s_instance = (T)this;
        ClearDataAndStatus();
        OnAwake();
    }
}
