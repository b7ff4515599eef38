namespace Tidewarden.Client;

/// <summary>Whom a help can be given to.</summary>
public sealed class FriendHelpInfoData(JsonNode? data) : InteractInfoDataBase(data)
{
    public bool IsRandomStranger => randomTargetData?.type == AttackTargetType.Random;
}
