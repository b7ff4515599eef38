namespace Tidewarden.Client;

/// <summary>Shows a certain card by its own picture, made as large as the usual icon.</summary>
internal sealed class CardKeeper : PropertyKeeper
{
    private const float IconSize = 128;

    public override string[] Keys { get; } = [PropertyNames.GuardCard];

    public override IEnumerator? SetIcon(Image image, string key, int subKey, string? specialImg) =>
        subKey > 0 && GuardCardMgr.Instance?.GetCardData(subKey).PictureUrl is { Length: > 0 } url ? ShowPicture(image, url) : null;

    private static IEnumerator ShowPicture(Image image, string url)
    {
        Texture? picture = null;
        yield return DownloadHelper.DownloadTexture(url, downloaded => picture = downloaded);
        if (picture is not null)
            image.Alive()?.Sprite = new Sprite(picture, pixelsPerPoint: Math.Max(picture.Width, picture.Height) / IconSize);
    }
}
