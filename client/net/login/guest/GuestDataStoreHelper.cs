namespace Tidewarden.Client;

/// <summary>Remembers the last account that played on this device, to offer it to somebody who chooses Guest.</summary>
public static class GuestDataStoreHelper
{
    public const string PlatformKey = "GuestDataStore.Platform";
    public const string UserNickKey = "GuestDataStore.UserNick";
    public const string UserStarKey = "GuestDataStore.UserStar";

    public static void CheckAndSaveCurrentUserDataToLocal()
    {
        int type = LoginPlatformManager.Instance.CurrentLoginPlatform?.LoginPlatformType ?? LoginType.None;
        Debug.Log("CheckAndSaveCurrentUserDataToLocal:" + type);
        if (type is not (LoginType.Facebook or LoginType.QQ or LoginType.WX)) return;
        Prefs.SetInt(PlatformKey, type);
        Prefs.SetString(UserNickKey, Global.userData.Nick);
        Prefs.SetInt(UserStarKey, (int)Global.userData.Star.Value);
    }

    public static int GetSavedPlatform() => Prefs.GetInt(PlatformKey, LoginType.None);

    public static string GetSavedUserNick() => Prefs.GetString(UserNickKey);

    public static int GetSavedUserStar() => Prefs.GetInt(UserStarKey);

    public static void ClearSavedUserData()
    {
        Prefs.DeleteKey(PlatformKey);
        Prefs.DeleteKey(UserNickKey);
        Prefs.DeleteKey(UserStarKey);
    }
}
