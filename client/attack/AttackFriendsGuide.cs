namespace Tidewarden.Client;

/// <summary>The guide to attacking a friend.</summary>
public static class AttackFriendsGuide
{
    public static bool IsNeedGuide() => false;
}
