namespace Tidewarden.Client;

public static class PetID
{
    public const int goldFish = 1, electricEel = 2, turtle = 3, octopus = 4, starFish = 5, shark = 6;
}

/// <summary>What a pet is fed with: a free heart, or one of the player's own.</summary>
public enum PetFeedType { freeMp = 1, mp }
