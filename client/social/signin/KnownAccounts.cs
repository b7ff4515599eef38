namespace Tidewarden.Client;

/// <summary>The names with which somebody has signed in to one platform on this device.</summary>
internal sealed class KnownAccounts(string prefsKey)
{
    public const string OnSocialPlatform = "Account.Known", OnIPhone = "Account.KnownOnIPhone";

    /// <summary>The latest first.</summary>
    public string[] Names => Prefs.GetString(prefsKey).Split('\n', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>Returns the name as it was spelled the first time.</summary>
    public string Use(string typed)
    {
        string name = Array.Find(Names, known => known.Equals(typed, StringComparison.OrdinalIgnoreCase)) ?? typed;
        Prefs.SetString(prefsKey, string.Join('\n', Names.Prepend(name).Distinct()));
        return name;
    }
}
