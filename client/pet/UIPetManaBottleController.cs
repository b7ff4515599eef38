namespace Tidewarden.Client;

/// <summary>Shows how much mana a pet has.</summary>
public sealed class UIPetManaBottleController : Component
{
    [Bound] private Image _fill = null!;

    /// <param name="share">From 0 to 1.</param>
    public void SetValue(float share) => _fill.Fill = share;

    public void PlayWave(float seconds) => Node.PunchScale(new Vector3(0.06f), seconds, vibrato: 4);
}
