namespace Tidewarden.Client;

/// <summary>Why somebody is offered as a target. The number goes to the server with the shot.</summary>
public enum AttackTargetType { Random, Revenge, Friend, Wanted, SecondDegreeFriend = 5, Boom, Help, IslandChampion }

public static class AttackTargetTypes
{
    extension(AttackTargetType)
    {
        /// <summary>Empty for a number that is no kind.</summary>
        public static string GetTypeString(int type) => Enum.GetName((AttackTargetType)type) ?? "";
    }
}
