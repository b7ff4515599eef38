namespace Tidewarden.Client;

/// <summary>The energy counter under the spin button.</summary>
public sealed class WheelButtonEnergy : Component
{
    public static IEnumerator ShowGainEnergyTips(int count)
    {
        yield return Wait.Seconds(2);
    }
}
