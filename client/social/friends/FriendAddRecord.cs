using System.Globalization;

namespace Tidewarden.Client;

/// <summary>Whom the player has asked to be a friend on the server's present day, stored as "20260601,100002,100007".</summary>
internal sealed class FriendAddRecord
{
    private List<string> _record = [""];

    private static string Today => Utils.GetDate("yyyyMMdd");

    public void Load() => _record = [.. UserPrefs.GetString(PrefsKeys.addFriendRecord).Split(',')];

    public bool Contains(int uid) => _record[0] == Today && _record.Skip(1).Contains(TextOf(uid));

    public void Add(int[] uids)
    {
        if (uids.Length == 0) return;
        if (_record[0] != Today) _record = [Today];
        _record.AddRange(uids.Select(TextOf));
        Store();
    }

    public void Remove(int uid)
    {
        if (Contains(uid) && _record.RemoveAll(entry => entry == TextOf(uid)) > 0) Store();
    }

    private static string TextOf(int uid) => uid.ToString(CultureInfo.InvariantCulture);

    private void Store()
    {
        UserPrefs.SetString(PrefsKeys.addFriendRecord, string.Join(',', _record));
        UserPrefs.Save();
    }
}
