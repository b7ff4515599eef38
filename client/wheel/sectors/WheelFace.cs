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
        Paint[] paints = Array.ConvertAll(items, item => item is { type: WheelItemType.Money, orderReverse: 0 }
            ? _topPrize
            : _paints.Find(paint => paint.Type == item.type) ?? _paints[0]);
        Node.Require<SectorFace>().SetSectors(Array.ConvertAll(paints, paint => paint.Rim), Array.ConvertAll(paints, paint => paint.Hub));
    }

    private sealed class Paint
    {
        [Bound] public string Type = "";
        [Bound] public Color Rim = Color.White;
        [Bound] public Color Hub = Color.White;
    }
}
