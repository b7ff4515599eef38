namespace Tidewarden.Client;

/// <summary>One of the player's friends.</summary>
public sealed class FriendData
{
    public PlayerBaseData BaseData { get; } = new();

    public bool isOnline { get; set; }
}
