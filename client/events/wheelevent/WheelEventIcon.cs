namespace Tidewarden.Client;

/// <summary>The picture of the event's points. Downloaded ones and those of sectors have different sizes, and are shown in one.</summary>
public static class WheelEventIcon
{
    private const float Points = 128;

    /// <summary>Shows the icon of the event's points: a downloaded one, or that of the sector that counts. Failing that, the usual one.</summary>
    public static void Show(UICdnImage icon, ActDataWheelEvent data, Sprite usual)
    {
        if (icon.Image is not { } image) return;
        if (data.IsScoreType) Download(icon, data.ScoreIconURL, usual);
        else Set(image, Wheel.Instance?.GetItemIconSprite(WheelEventId.MapEventIdToWheelItemType(data.SubId), out _) ?? usual);
    }

    public static void Download(UICdnImage icon, string url, Sprite usual)
    {
        icon.SetDownloadCompleteCallback(succeeded => Set(icon.Image!, succeeded ? icon.Image!.Sprite! : usual));
        icon.Url = url;
    }

    public static void Set(Image image, Sprite sprite)
    {
        image.Sprite = sprite;
        image.Node.SetActive(true);
        image.Node.Rect!.Size = new Vector2(Points);
    }
}
