namespace Tidewarden.UnitTests;

public sealed class RemoteImageTests : WindowTest
{
    private const string Url = "https://host.test/a.png", OtherUrl = "https://host.test/b.png";

    private readonly ScriptedTransport _network = new();
    private readonly Image _image;

    public RemoteImageTests()
    {
        Web.Transport = _network;
        _image = new Node("Picture").Add<Image>();
    }

    [Theory]
    [InlineData(0, "", 2)]
    [InlineData(5, Url, 5)]
    [InlineData(0, "HEAD/7", 7)]
    [InlineData(0, "head/x", 2)]
    [InlineData(0, "head/0", 1)]
    public void Built_in_heads_show_at_once(int id, string url, int head)
    {
        int told = 0;
        _image.Node.Add<HeadImage>().SetHead(id, url, () => told++);
        Assert.Equal((Global.Assets.heads[head - 1], 1), (_image.Sprite, told));
    }

    [Fact]
    public void A_late_picture_never_covers_the_head_of_a_rows_next_player()
    {
        HeadImage head = _image.Node.Add<HeadImage>();
        head.SetHead(Url, () => Assert.Fail());
        Assert.Same(Global.GetHead(HeadImage.DefaultHeadId), _image.Sprite);
        head.SetHead(4, null);
        Deliver(Url, 8);
        Assert.Equal((Global.GetHead(4), false), (_image.Sprite, head.IsUsingRoundMaterial()));

        int told = 0;
        head.SetHead(OtherUrl, () => told++);
        Deliver(OtherUrl, 16);
        Assert.Equal(16, _image.Sprite!.Texture.Width);
        Assert.True(head.IsUsingRoundMaterial());
        Assert.Equal(1, told);
    }

    [Fact]
    public void A_remote_picture_is_hidden_until_the_latest_address_has_arrived()
    {
        UICdnImage picture = _image.Node.Add<UICdnImage>();
        List<bool> reports = [];
        picture.SetDownloadCompleteCallback(reports.Add);
        picture.Url = Url;
        picture.Url = OtherUrl;
        Assert.False(_image.Node.ActiveInTree);
        Deliver(OtherUrl, 16);
        Deliver(Url, 8);
        picture.Url = OtherUrl;
        Assert.Equal(16, _image.Rect.Width);
        Assert.True(_image.Node.ActiveInTree);
        Assert.Equal(2, _network.Requests.Count);

        picture.Url = "https://host.test/silent.png";
        StepUntil(() => reports.Count == 3, 120);
        World.StepSeconds(1);
        Assert.Equal([true, true, false], reports);
        Assert.True(IsFree && !_image.Node.ActiveInTree);
        TakeErrors();
    }

    private void Deliver(string url, int size)
    {
        StepUntil(() => _network.Requests.Exists(request => request.Url == url));
        _network.Answer(_network.Requests.Single(request => request.Url == url), new WebAnswer(200, new Pixels(size, size).ToPng()));
        World.StepFrames(5);
    }
}
