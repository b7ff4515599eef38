namespace Tidewarden.Client;

/// <summary>The open parameter of <see cref="UICheckHead"/>: a picture, or a head's address alone.</summary>
public sealed record CheckHeadImgData(string headImgURL, Texture? headImg = null)
{
    public bool isTexture => headImg is not null;
}

/// <summary>A player's head, large. A tap anywhere closes it.</summary>
public sealed class UICheckHead : UIWin<CheckHeadImgData>
{
    private const int PictureWidth = 550, PictureHeight = 528;

    [Bound] private HeadImage _headImg = null!;
    [Bound] private Image _img = null!;

    /// <summary>The first built-in heads, sharp enough for this size.</summary>
    [Bound] private Sprite[] _largeHeads = [];

    private Texture? _scaled;

    protected override void OnOpen(CheckHeadImgData head)
    {
        DropPicture();
        _img.Node.SetActive(head.isTexture);
        _headImg.Node.SetActive(!head.isTexture);
        if (head.headImg is { } picture)
        {
            _scaled = Utils.ScaleTexture(picture, PictureWidth, PictureHeight);
            _img.Sprite = new Sprite(_scaled);
        }
        else
        {
            _headImg.SetHead(head.headImgURL, Sharpen);
        }
    }

    protected override void OnWinDisable() => DropPicture();

    [WindowSample(WinID.UICheckHeadPic)]
    private static CheckHeadImgData Sample() => new("head/3");

    private void Sharpen()
    {
        if (_largeHeads.ElementAtOrDefault(Array.IndexOf(Global.Assets.heads, _headImg.Image.Sprite)) is { } large)
            _headImg.Image.Sprite = large;
    }

    private void DropPicture()
    {
        _img.Sprite = null;
        _scaled?.Dispose();
        _scaled = null;
    }
}
