namespace Tidewarden.Client;

/// <summary>What a help has brought.</summary>
public sealed class FriendHelpResultData(JsonNode? json, IslandData island) : InteractResultDataBase(json, island);
