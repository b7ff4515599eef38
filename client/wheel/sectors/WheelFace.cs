namespace Tidewarden.Client;

/// <summary>Paints each sector of the face beside it in the colours of its type.</summary>
public sealed class WheelFace : Component
{
    [Bound] private Paint _topPrize = null!;

    /// <summary>The first is also that of a type without colours of its own.</summary>
    [Bound] private List<Paint> _paints = [];

    public void Show(WheelItem[] items)
    {
        if (items.Length == 0) return;
        Paint[] paints = Array.ConvertAll(items, PaintOf);
        Node.Require<SectorFace>().SetSectors(Array.ConvertAll(paints, paint => paint.Rim), Array.ConvertAll(paints, paint => paint.Hub));
    }

    private Paint PaintOf(WheelItem item)
    {
        string type = WheelSealMgr.Instance?.IsReplaceAsSeal(item.id) == true ? WheelItemType.Seal : item.type;
        bool isTopPrize = type == WheelItemType.Money && item.orderReverse == 0 && !Wheel.Data.IsContainItem(WheelItemType.Destiny);
        return isTopPrize ? _topPrize : _paints.Find(paint => paint.Type == type) ?? _paints[0];
    }

    private sealed class Paint
    {
        [Bound] public string Type = "";
        [Bound] public Color Rim = Color.White;
        [Bound] public Color Hub = Color.White;
    }
}
