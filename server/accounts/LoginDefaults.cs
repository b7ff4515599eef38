namespace Tidewarden.Server;

/// <summary>
/// What the login reply says for a player to whom a feature has nothing to say. Keys whose mere presence starts something in the
/// client ("guideInfo", "helpData", "system_reward", a round's target) are not among them.
/// </summary>
internal static class LoginDefaults
{
    private const string Text = """
        {
          "feedTag": "", "ActivePoint": 1,
          "backProtect": 0, "diligent": 0,
          "invite_limit": 300
        }
        """;

    public static JsonObject Create() => JsonNode.Parse(Text)!.AsObject();
}
