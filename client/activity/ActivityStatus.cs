namespace Tidewarden.Client;

/// <summary>The numbers travel in the server's list.</summary>
public enum ActivityStatus
{
    /// <summary>Its function is not unlocked yet.</summary>
    Lock = 1,

    /// <summary>Running, and not opened on this day of the server.</summary>
    New,
    Active,

    /// <summary>Its time is over, but a reward still waits.</summary>
    OverButReward,

    /// <summary>Not begun yet, or over with nothing to collect.</summary>
    WaitingOnline,
}
