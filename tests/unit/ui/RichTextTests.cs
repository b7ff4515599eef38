namespace Tidewarden.UnitTests;

public sealed class RichTextTests : ContentTest
{
    private const string Coin = "<quadType=image id=c assetId=redCoin assetType=objCache scale=0.5/>";

    private readonly RichTextAssetsMgr _assets;
    private readonly Node _canvas;
    private readonly List<(string, string?)> _clicks = [];

    public RichTextTests() => (_assets, _canvas) = (new Node("Managers").Add<RichTextAssetsMgr>(), new Node("Canvas").Add<Canvas>().Node);

    [Theory]
    [InlineData("Pay 100 " + Coin, "Pay 100 <quad size=20 width=1 height=1/>", 1)]
    [InlineData(Coin + "+" + Coin + "!", "<quad size=20 width=1 height=1/>+<quad size=20 width=1 height=1/>!", 2)]
    [InlineData("<quadType=prefab id=p assetId=badge w=54 h=46/>", "<quad size=46 width=1.17 height=1/>", 1)]
    [InlineData("<quadType=prefab assetId=badge w=60 h=30 scale=big/>", "<quad size=30 width=2 height=1/>", 1)]
    [InlineData("<quadType=image assetId=redCoin assetType=tape w=8 h=8/>", "<quad size=8 width=1 height=1/>", 0)]
    [InlineData("<quadType=film assetId=redCoin/>", "<quad size=1 width=1 height=1/>", 0)]
    [InlineData("<quadType=image assetId=unknown/>", "<quad size=1 width=1 height=1/>", 0)]
    [InlineData("<quadType=image id=c/>", "<quad size=1 width=1 height=1/>", 0)]
    [InlineData("<quadType=image assetId=redCoin>", "<quadType=image assetId=redCoin>", 0)]
    public void Quad_tags_become_placeholders(string markup, string display, int objects)
    {
        RichText text = Make(markup);
        Assert.Equal((markup, display), (text.Value, text.DisplayText));
        Assert.Equal(objects, text.Node.Children.Count(child => child.Active));
    }

    [Fact]
    public void A_value_set_from_characters_is_read_like_any_other()
    {
        RichText text = Make("Pay " + Coin + Coin);
        text.SetValue(Coin.AsSpan());
        World.Step();
        Assert.Equal((Coin, 1), (text.Value, text.Node.Children.Count(child => child.Active)));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Without_tags_markup_stays_as_it_was_written(bool byTemplate)
    {
        string escaped = System.Security.SecurityElement.Escape(Coin);
        RichText text = byTemplate
            ? Template.Parse("Plain", $"""<template size="400 60"><RichText value="{escaped}" tags="false"/></template>""", Archives.Source)
                .Instantiate<RichText>(_canvas)
            : Make(Coin);
        if (!byTemplate) text.Tags = false;
        Assert.Equal((Coin, 0), (text.DisplayText, text.Node.Children.Count(child => child.Active)));
    }

    [Fact]
    public void A_picture_stands_over_its_placeholder_and_follows_it_when_the_text_is_laid_out_anew()
    {
        RichText text = Make("Pay one hundred " + Coin);
        text.Rect.Pivot = new Vector2(0, 1);
        Node coin = text.Node.Find("c")!;
        Vector3 before = coin.LocalPosition;
        text.Rect.Width = 110;

        Box room = text.CharacterBoxes["Pay one hundred ".Length];
        Assert.Equal(new Vector2(20), room.Size);
        Assert.True(Vector2.Distance(room.Center - new Vector2(0, 20f / 7), coin.LocalPosition.XY()) < 0.01f);
        Assert.NotEqual(before, coin.LocalPosition);
        Assert.Equal(new Vector3(0.5f, 0.5f, 1), coin.LocalScale);
    }

    [Fact]
    public void A_loaded_picture_takes_its_room_and_moves_what_follows()
    {
        RichText text = Make(StringUtils.Format(Utils.DiamondRichTag, 0.5f) + Coin + "<material=underline n=Buy>Buy</material>");
        StepUntil(() => text.Node.Find("1") is { Active: true });

        Assert.StartsWith("<quad size=32 width=1 height=1/><quad size=20 ", text.DisplayText);
        Assert.Equal(26, text.Node.Find("c")!.LocalPosition.X - text.Node.Find("1")!.LocalPosition.X, 0.01f);
        Assert.Equal(text.Node.Find("c")!.LocalPosition.X + 10, Assert.Single(text.Links).rect.Left, 0.01f);
    }

    [Theory]
    [InlineData("dynamical", "StarIcon", true)]
    [InlineData("url", "gallery", true)]
    [InlineData("dynamical", "Nothing", false)]
    [InlineData("url", "nothing", false)]
    public void A_load_that_fails_or_comes_after_another_text_leaves_nothing(string type, string id, bool changeText)
    {
        RichText text = Make("");
        text.Value = $"<quadType=image assetId={id} assetType={type}/>";
        if (changeText) text.Value = "Plain";
        World.StepSeconds(2);
        Assert.Empty(text.Node.Children);
        Assert.Equal(0, _assets.GetReferenceNum(id, type));
    }

    [Fact]
    public void Texts_and_their_copies_share_one_master_until_the_last_lets_go()
    {
        RichText first = Make(Coin), second = first.Copy(_canvas);
        Node coin = first.Node.Find("c")!;
        first.Value = Coin;
        World.Step();
        Assert.Same(coin, Assert.Single(first.Node.Children));
        Assert.True(Assert.Single(second.Node.Children).Active);
        Assert.Equal((2, 1), (_assets.GetReferenceNum("redCoin", "objCache"), _assets.Node.Children.Count));

        first.Value = "";
        second.Node.Destroy();
        World.Step();
        World.Step();
        Assert.Equal((0, 0), (_assets.GetReferenceNum("redCoin", "objCache"), _assets.Node.Children.Count));
    }

    [Fact]
    public void Objects_of_an_id_get_their_parameter_once_they_are_shown()
    {
        RichText text = Make("");
        text.Node.SetActive(false);
        text.Value = "<quadType=prefab id=a assetId=badge w=9 h=9/><quadType=prefab id=b assetId=badge w=9 h=9/>";
        text.InitRichTextPrefab("a", 7);
        text.Node.SetActive(true);
        World.StepSeconds(0.1);
        Assert.Equal([7], text.Node.Require<Badge>("a").Given);
        Assert.Empty(text.Node.Require<Badge>("b").Given);
    }

    [Theory]
    [InlineData("<material=underline>Ask</material>", "Ask")]
    [InlineData("<material=#ff0000>xy</material><material=bold>xy</material>", "")]
    [InlineData("</material>xy<material=underline>open", "")]
    [InlineData("<material=underline></material><material=underline>x</material>", "")]
    [InlineData("<material=underline>ab<material=underline>cd</material></material>", "cd|abcd")]
    [InlineData("<material=underline>mmmm mmmm</material>", "mmmm|mmmm")]
    [InlineData("<material=underline>mmmm\ni</material>", "mmmm|i")]
    [InlineData("<material=underline><color=red>mmmm</color> <b>\nmm</b></material>", "mmmm|mm")]
    public void Each_line_of_an_underlined_stretch_gets_a_line_as_wide_as_its_letters(string markup, string segments)
    {
        RichText text = Make(markup, width: 100);
        string[] expected = segments.Split('|', StringSplitOptions.RemoveEmptyEntries);
        Assert.Equal(expected.Length, Lines(text).Length);
        foreach ((string letters, Image line) in expected.Zip(Lines(text)))
            Assert.Equal(text.Measure(letters).X, line.Rect.Width, 2.5f);
    }

    [Fact]
    public void A_line_has_its_tags_colour_and_height_and_goes_when_the_text_no_longer_wraps()
    {
        RichText text = Make("<material=underline c=#f00 h=2>mmmm mmmm</material>", width: 100);
        text.Rect.Width = 400;
        Image line = Assert.Single(Lines(text));
        Assert.Equal((Color.Hex(0xFF0000), 2), (line.Color, line.Rect.Height));
        Assert.Equal(text.CharacterBoxes[text.DisplayText.IndexOf("mm", StringComparison.Ordinal)].Bottom - 1, line.Node.LocalPosition.Y, 0.01f);
    }

    [Fact]
    public void Only_links_take_clicks_and_a_wrapped_one_does_not_reach_over_its_neighbour()
    {
        RichText text = Make("<material=underline n=Question>Ask</material> or <material=underline n=Rules p=7>see\nWWWWWW</material>");
        foreach (char letter in "AW") Click(text, text.DisplayText.IndexOf(letter));
        Assert.Null(PointerCast.TopMost(Click(text, text.DisplayText.IndexOf(" or ", StringComparison.Ordinal) + 1)));
        Assert.Equal([("Question", null), ("Rules", "7")], _clicks);
    }

    private static Image[] Lines(RichText text) =>
        [.. text.Node.Children.Where(child => child is { Name: "line", Active: true }).Select(line => line.Require<Image>())];

    private static Vector2 Click(RichText text, int character)
    {
        Vector2 at = text.Node.ToWorld(text.CharacterBoxes[character].Center.WithZ()).XY();
        foreach (bool held in (bool[])[true, false])
        {
            Input.FeedPointer(at, held);
            World.Step();
        }

        return at;
    }

    private RichText Make(string markup, float width = 400)
    {
        var node = new Node("Text", _canvas);
        node.EnsureRect().Size = new Vector2(width, 200);
        var cache = node.Add<ObjectCache>();
        cache.SetSprite("redCoin", new Sprite(Texture.FromPixels(40, 40, new byte[40 * 40 * 4])));
        cache.Set("badge", new Node("Badge", active: false).Add<Badge>().Node);
        var text = node.Add<RichText>(made =>
        {
            made.Wrap = true;
            made.Fit = false;
            made.Align = Alignment.TopLeft;
        });
        text.SetListener((name, parameter) => _clicks.Add((name, parameter)));
        text.Value = markup;
        World.Step();
        return text;
    }

    private sealed class Badge : RichTextPrefabSetterBase
    {
        public List<object?> Given { get; } = [];

        public override void Init(object? obj) => Given.Add(obj);
    }
}
