namespace Tidewarden.Client;

/// <summary>Where an entrance stands.</summary>
public enum ActivityPosition
{
    Custom, MainTopLeft, MainTopRight, MainBottomRight, MainBottomLeft, ActivityPanel, MissionPanel, Bulletin, IslandTopLeft,
    Menu = 100,
}
