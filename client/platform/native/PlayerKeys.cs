namespace Tidewarden.Client;

/// <summary>
/// The secrets by which the server knows who plays on this data folder: the guest's id, and the key that proves named accounts. Each is made
/// once, and an island whose secret is lost is lost too.
/// </summary>
public static class PlayerKeys
{
    private const string AccountKey = "Account.Key", EarlierKey = "Account.EarlierKey";

    /// <summary>Makes those that the folder has not had yet, and waits until the disk has them.</summary>
    /// <exception cref="IOException">They may be there, but cannot be read; or they cannot be kept. The system may also forbid it.</exception>
    public static void Open()
    {
        // Whoever deletes the settings wants another guest, but would still come back by name.
        foreach (string key in (string[])[AccountKey, EarlierKey])
            if (Prefs.GetString(key) == "") Prefs.SetString(key, Prefs.GetKept(key));

        if (Prefs.GetString(AccountKey) == "")
        {
            Prefs.SetString(AccountKey, Guid.NewGuid().ToString("N"));
            Prefs.SetString(EarlierKey, Device.Facts.Id); // today's: a computer that is renamed gets another
        }

        if (Prefs.GetString(PrefsKeys.DeviceUniqueIdentifierKey) == "") Prefs.SetString(PrefsKeys.DeviceUniqueIdentifierKey, NewGuest());

        // The names too: one that is typed anew with a letter changed is another player's.
        Prefs.Keep(PrefsKeys.DeviceUniqueIdentifierKey, AccountKey, EarlierKey, KnownAccounts.OnSocialPlatform, KnownAccounts.OnIPhone);
    }

    /// <summary>Proves to the server that it is the account of this name, however its letters are cased.</summary>
    public static string TokenOf(string name)
    {
        if (Prefs.GetString(AccountKey) == "") Open();
        string token = AccountToken.Create(name, Prefs.GetString(AccountKey), Prefs.GetString(EarlierKey));
        Redactor.Hide(token);
        return token;
    }

    // A folder that has had a login and has no id of its own signed in with the machine's.
    private static string NewGuest() => Utils.GetLastLoginUIDFromCache() > 0
        ? Device.Facts.Id
        : Convert.ToBase64String(Guid.NewGuid().ToByteArray()).Replace("=", "").Replace("+", "");
}
