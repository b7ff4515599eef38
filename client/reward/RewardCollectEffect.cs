namespace Tidewarden.Client;

/// <summary>Flies collected things to their counters.</summary>
public static class RewardCollectEffect
{
    public static void RegisterTarget(string key, Node target, Action? onArrive = null)
    {
    }
}
