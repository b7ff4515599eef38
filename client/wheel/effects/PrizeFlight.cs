namespace Tidewarden.Client;

/// <summary>
/// When its node is switched on, icons burst out of it and fly in an arc to a counter of the head-up display. They are drawn over the
/// display, by the <see cref="PrizeSwarm"/>.
/// </summary>
public sealed class PrizeFlight : Component
{
    [Bound] public Sprite Icon { get; private set; } = null!;

    /// <summary>The property at whose counter they arrive.</summary>
    [Bound] public string To { get; private set; } = "";

    [Bound] public int Count { get; private set; } = 8;

    /// <summary>Seconds before the first one appears.</summary>
    [Bound] public float Delay { get; private set; }

    /// <summary>Seconds from one's start to the next one's.</summary>
    [Bound] public float Gap { get; private set; } = 0.035f;

    /// <summary>The least and the most points by which they scatter before they leave.</summary>
    [Bound] public Vector2 Burst { get; private set; } = new(40, 90);

    [Bound] public float Size { get; private set; } = 52;

    /// <summary>They appear one by one, as a stream, and not all in the first moment.</summary>
    [Bound] public bool Stream { get; private set; }

    /// <summary>Played as they arrive.</summary>
    [Bound] public string Sound { get; private set; } = "";

    protected override void OnEnable() => After(Delay, Launch);

    protected override void OnDisable() => CancelCalls();

    private void Launch() => Node.GetAbove<Wheel>()?.Node.GetBelow<PrizeSwarm>()?.Launch(this);
}
