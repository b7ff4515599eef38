namespace Tidewarden.Client;

/// <summary>Texts by key, in the player's language.</summary>
public sealed class Language : Component
{
    [Bound] public string key = "";
    [Bound] public bool dontChangeOverFlow;

    public static string GetText(string key) => key;
}
