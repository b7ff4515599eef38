namespace Tidewarden.Client;

public static class PetID
{
    public const int goldFish = 1, electricEel = 2, turtle = 3, octopus = 4, starFish = 5, shark = 6;
}

/// <summary>Whether the player calls the skill in a round, or the pet uses it by itself.</summary>
public enum PetSkillType { initiative, passive }

/// <summary>The round in which a skill can be called.</summary>
public enum PetUseScene { attack, steal }

public enum PetUnlockType { other, island, guardCard }

/// <summary>The sockets in which pets are carried.</summary>
public enum PetStatus { carry0, carry1, carry2 }

/// <summary>What a pet is fed with: a free heart, one of the player's own, or experience.</summary>
public enum PetFeedType { freeMp = 1, mp, exp }
