namespace Tidewarden.Client;

/// <summary>The image beside it shows a sector's icon.</summary>
public sealed class WheelItemIconSetter : Component
{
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
        if (!replacedBySeal && item.type == WheelItemType.Money) icon = wheel.GetCoinHeapSprite(item.orderReverse) ?? icon;
        if (icon is null)
        {
            HideIcon();
            return;
        }

        Image image = GetImage();
        (image.Enabled, image.Sprite) = (true, icon);
        image.SetNativeSize();
        Node.LocalScale = scale;
    }
}
