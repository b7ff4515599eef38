namespace Tidewarden.Client;

/// <summary>Where an entrance stands.</summary>
public enum ActivityPosition
{
    Custom, MainTopLeft, MainTopRight, MainBottomRight, MainBottomLeft, ActivityPanel, MissionPanel, Bulletin, IslandTopLeft,
    Menu = 100,
}

public sealed class ActivityPositionComparer : IEqualityComparer<ActivityPosition>
{
    public static readonly ActivityPositionComparer Instance = new();

    public bool Equals(ActivityPosition x, ActivityPosition y) => x == y;

    public int GetHashCode(ActivityPosition obj) => (int)obj;
}
