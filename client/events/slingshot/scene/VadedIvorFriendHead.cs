namespace Tidewarden.Client;

/// <summary>The owner of the visited chime, who has something to say to every shot.</summary>
public sealed class VadedIvorFriendHead : Component
{
    public bool StandBy { get; set; }

    public void UpdateFriend()
    {
    }

    public void OnHit()
    {
    }

    public void OnHitWindbell()
    {
    }

    public void OnMiss()
    {
    }

    public void OnCannotShot()
    {
    }

    public void OnNoGift()
    {
    }
}
