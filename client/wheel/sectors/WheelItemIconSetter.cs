namespace Tidewarden.Client;

/// <summary>The image beside it shows a sector's icon.</summary>
public sealed class WheelItemIconSetter : Component
{
    /// <summary>Over an amount the icon has the sector's wide end; without one it moves in and grows.</summary>
    private const float AloneScale = 1.14f, AlonePivot = 0.6f;

    /// <summary>A heap fills its picture less than other icons do, and a single coin more.</summary>
    private const float HeapScale = 1.14f, CoinScale = 0.84f;

    private Image? _img;
    private WheelItem? _wheelItem;

    public Image GetImage() => _img ??= Node.Require<Image>();

    public string GetIconType() => _wheelItem?.type ?? "";

    public void HideIcon() => GetImage().Enabled = false;

    public void SetIcon(WheelItem item)
    {
        _wheelItem = item;
        var wheel = Node.GetAbove<Wheel>()!;
        bool replacedBySeal = WheelSealMgr.Instance?.CheckItemStatus(item.id, Node) == true;
        Sprite? icon = wheel.GetItemIconSprite(replacedBySeal ? WheelItemType.Seal : item.type, out Vector3 scale);
        if (!replacedBySeal && item.type == WheelItemType.Money)
        {
            Sprite? heap = wheel.GetCoinHeapSprite(item.orderReverse);
            icon = heap ?? icon;
            scale *= heap is null ? CoinScale : HeapScale;
        }

        if (icon is null)
        {
            HideIcon();
            return;
        }

        Image image = GetImage();
        image.Enabled = true;
        image.Sprite = icon;
        image.SetNativeSize();
        bool alone = string.IsNullOrWhiteSpace(item.GetTextOnWheel(1));
        Rect.Pivot = new Vector2(0.5f, alone ? AlonePivot : 0.5f);
        Tween.StopAll(Node);
        Node.LocalScale = alone ? scale * AloneScale : scale;
    }
}
