using pb;

namespace Tidewarden.Client;

public enum SkinStatus { Using, Owned, UnOwn }

/// <summary>One skin. What it is to the player is asked of <see cref="SkinSystemMgr"/> at every read.</summary>
public sealed class SkinData
{
    private readonly int _newFlag;
    private bool _isNewOwned;

    public SkinData(string type, int id) => (Type, Id) = (type, id);

    /// <summary>A start time that cannot be read counts as the earliest.</summary>
    public SkinData(SkinManageConfig row) : this(row.Type, row.Id)
    {
        Name = row.Name;
        Price = row.Price;
        ResourceBundleName = row.ResourceFile;
        IconBundleName = row.IconFile;
        _newFlag = row.NewFlag;
        OnlineTimestamp = SkinUIConfigData.StampOf(row.StartTime) ?? 0;
    }

    public string Type { get; }

    /// <summary>0 is the type's usual look.</summary>
    public int Id { get; }

    /// <summary>The table's; players read <see cref="SkinSystemMgr.GetSkinName"/>.</summary>
    public string Name { get; } = "";

    /// <summary>In stamps.</summary>
    public int Price { get; }

    public long OnlineTimestamp { get; }

    /// <summary>The archive of the look.</summary>
    public string ResourceBundleName { get; } = "";

    /// <summary>The archive of the icon, which is named like the id.</summary>
    public string IconBundleName { get; } = "";

    public bool NewFlag => _newFlag == 1;

    public SkinStatus Status =>
        Mgr.GetUsingSkinId(Type) == Id ? SkinStatus.Using
        : Mgr.IsOwnedSkin(Type, Id) ? SkinStatus.Owned
        : SkinStatus.UnOwn;

    private static SkinSystemMgr Mgr => SkinSystemMgr.Instance;

    /// <summary>The skin is announced as new, and the player has not looked at it yet.</summary>
    public bool IsNewOnline() => Id != SkinSystemMgr.DefaultSkinId && !Mgr.IsSkinHasCheck(Type, Id) && NewFlag;

    public bool IsNewOnlineAndUnOwned() => IsNewOnline() && Status == SkinStatus.UnOwn;

    /// <summary>The skin was just won, and not looked at yet. A restart forgets that.</summary>
    public bool IsNewOwned() => _isNewOwned;

    /// <summary>The player has looked at it.</summary>
    public void SetHasCheck()
    {
        if (!_isNewOwned && !IsNewOnline()) return;
        _isNewOwned = false;
        if (IsNewOnline()) Mgr.SetSkinHasCheck(Type, Id);
        SkinSystemMgr.RefreshNotice();
    }

    public void SetNewOwned()
    {
        _isNewOwned = true;
        SkinSystemMgr.RefreshNotice();
    }
}

/// <summary>The usual look first, then by age.</summary>
public sealed class SkinDataComparer : IComparer<SkinData>
{
    public int Compare(SkinData? x, SkinData? y) => OrderOf(x!).CompareTo(OrderOf(y!));

    private static (bool, long, int) OrderOf(SkinData skin) =>
        skin.Id == SkinSystemMgr.DefaultSkinId ? (false, 0, 0) : (true, skin.OnlineTimestamp, skin.Id);
}

/// <summary>The argument of <see cref="EventNames.RefreshSkinStatus"/>.</summary>
/// <param name="IsBuy">The skin was bought and put on in one step.</param>
public sealed record WearSkinEventData(SkinData Data, bool IsBuy);
