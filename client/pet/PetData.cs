namespace Tidewarden.Client;

/// <summary>One pet, as the server last told of it.</summary>
public sealed record PetData(pb.PetItem Item)
{
    public bool IsOwn { get; init; }

    /// <summary>It is the player's, and has the mana for its skill.</summary>
    public bool CanUseSkill { get; init; }

    public int Mp { get; init; }

    public int MpMax { get; init; }

    public int UnlockType { get; init; }

    public int UnlockValue { get; init; }

    /// <summary>From the Base64 in a round's reply; null when that is empty or cannot be read.</summary>
    public static pb.PetItem? ItemOf(string base64)
    {
        try
        {
            return base64 == "" ? null : ProtocolHelper.Deserialize<pb.PetItem>(Convert.FromBase64String(base64));
        }
        catch (Exception unreadable) when (unreadable is FormatException or WireException)
        {
            Debug.LogError("A petItem cannot be read: " + unreadable.Message);
            return null;
        }
    }
}

/// <summary>A building, counted from 0, that the starfish takes from one health to another.</summary>
public sealed record StarFishRepair(int Index, float HpFrom, float HpTo);
