namespace Tidewarden.Client;

/// <summary>The products of one shelf, and for how long their bonus or discount holds.</summary>
public sealed class ShopItemGroup(ShopGroupType type)
{
    public readonly List<ShopListItem> items = [];

    private DateTime _backTime;
    private int _remainTime;

    public ShopGroupType GroupType => type;

    /// <summary>Seconds.</summary>
    public int Expire => _remainTime < 1 ? 0 : (int)Math.Max(0, _remainTime - (long)(Clock.UtcNow - _backTime).TotalSeconds);

    public bool IsInSend => items is [{ SendNum: > 0 }, ..];
    public bool IsInDiscount => items is [{ Discount: > 0 }, ..];

    /// <summary>False when it holds a product of that pid already.</summary>
    public bool AddItem(ShopListItem item)
    {
        if (items.Exists(held => held.pid == item.pid)) return false;
        items.Add(item);
        return true;
    }

    public void DeleteItem(string pid) => items.RemoveAll(item => item.pid == pid);

    public bool Contains(ShopListItem item) => items.Contains(item);

    public void SetExpire(int expire)
    {
        _remainTime = expire;
        _backTime = Clock.UtcNow;
    }

    public void CleanSendAndDis()
    {
        if (Expire > 0) return;
        foreach (ShopListItem item in items) item.CleanSendAndDis();
    }
}
