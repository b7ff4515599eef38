namespace Tidewarden.Client;

/// <summary>Texts by key, in the player's language.</summary>
public sealed class Language : Component
{
    public static string GetText(string key) => key;
}
