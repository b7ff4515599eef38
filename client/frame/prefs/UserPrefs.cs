using System.Globalization;

namespace Tidewarden.Client;

/// <summary>The stored settings of the signed-in player: the user id (0 before a login) is appended to every key.</summary>
public static class UserPrefs
{
    public static int GetInt(string key, int defaultValue = 0) => Prefs.GetInt(OfPlayer(key), defaultValue);
    public static float GetFloat(string key, float defaultValue = 0) => Prefs.GetFloat(OfPlayer(key), defaultValue);
    public static string GetString(string key, string defaultValue = "") => Prefs.GetString(OfPlayer(key), defaultValue);
    public static void SetInt(string key, int value) => Prefs.SetInt(OfPlayer(key), value);
    public static void SetFloat(string key, float value) => Prefs.SetFloat(OfPlayer(key), value);
    public static void SetString(string key, string value) => Prefs.SetString(OfPlayer(key), value);
    public static bool HasKey(string key) => Prefs.HasKey(OfPlayer(key));
    public static void DeleteKey(string key) => Prefs.DeleteKey(OfPlayer(key));

    public static int GetInt(UserPrefsKeys key, int defaultValue = 0) => GetInt(key.ToString(), defaultValue);
    public static float GetFloat(UserPrefsKeys key, float defaultValue = 0) => GetFloat(key.ToString(), defaultValue);
    public static string GetString(UserPrefsKeys key, string defaultValue = "") => GetString(key.ToString(), defaultValue);
    public static void SetInt(UserPrefsKeys key, int value) => SetInt(key.ToString(), value);
    public static void SetFloat(UserPrefsKeys key, float value) => SetFloat(key.ToString(), value);
    public static void SetString(UserPrefsKeys key, string value) => SetString(key.ToString(), value);
    public static bool HasKey(UserPrefsKeys key) => HasKey(key.ToString());
    public static void DeleteKey(UserPrefsKeys key) => DeleteKey(key.ToString());

    public static void Save() => Prefs.Save();

    private static string OfPlayer(string key) => key + Global.userData.uid.ToString(CultureInfo.InvariantCulture);
}
