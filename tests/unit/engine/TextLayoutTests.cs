namespace Tidewarden.UnitTests;

public sealed class TextLayoutTests : InterfaceTest
{
    private readonly TextLayout _layout = new();
    private TextSettings _settings;

    public TextLayoutTests() => _settings = new() { Font = TextStyles.Current!.FindFont("display"), Size = 20, Align = Alignment.TopLeft };

    private TextLayout Place(string text, float width = 1000, float height = 1000)
    {
        _layout.Shape(text, _settings);
        _layout.Place(new Box(0, 0, width, height));
        return _layout;
    }

    private float WidthOf(string text) => Place(text).PreferredWidth;

    private string[] Lines(string text, float width)
    {
        Box[] boxes = Place(text, width).Boxes.ToArray();
        return [.. text.Index().Where(letter => boxes[letter.Index].Height > 0).GroupBy(letter => boxes[letter.Index].Y)
            .Select(line => string.Concat(line.Select(letter => letter.Item)).Trim(' ', '\n', '\u200B'))];
    }

    [Theory]
    [InlineData("Raid the island now", "Raid the isl", "Raid the|island now")]
    [InlineData("one\ntwo", "one two three", "one|two")]
    [InlineData("mmmmmmm", "mmm", "mmm|mmm|m")]
    [InlineData("a well-known", "a well-kn", "a well-|known")]
    [InlineData("win -500", "win -5", "win|-500")]
    [InlineData("big <b>w</b>ord", "big wor", "big|word")]
    [InlineData("你好世界。再见", "你好世界", "你好世|界。再见")]
    [InlineData("你好世（界）", "你好世（", "你好世|（界）")]
    [InlineData("ภาษา\u200Bไทย", "ภาษาไท", "ภาษา|ไทย")]
    [InlineData("มากมาเกม", "มากมาเ", "มากมา|เกม")]
    [InlineData("กนกนมา", "กนกนม", "กนกน|มา")]
    public void Lines_break_where_the_script_allows(string text, string asWideAs, string lines)
    {
        _settings.Wrap = true;
        Assert.Equal(lines.Split('|'), Lines(text, WidthOf(asWideAs) + 1));
    }

    [Theory]
    [InlineData("Make a wish and see what falls", "Make a wish and see what f", "Make a wish and see|what falls")]
    [InlineData("See what comes next in it\nOk", "See what comes next in", "See what comes|next in it|Ok")]
    [InlineData("On Mississippi it is", "On Mississippi it", "On Mississippi|it is")]
    [InlineData("A Mississippian ox", "A Mississippian", "A Mississippian|ox")]
    public void A_short_last_word_gets_company_if_the_line_above_can_spare_it(string text, string asWideAs, string lines)
    {
        _settings.Wrap = _settings.Fit = true;
        Assert.Equal(lines.Split('|'), Lines(text, WidthOf(asWideAs) + 1));
    }

    [Fact]
    public void Every_script_finds_its_glyphs_and_marks_stay_with_their_letters()
    {
        Assert.DoesNotContain(Place("Việt ที่นี่ 金币 轉盤 Остров").Glyphs.ToArray(), glyph => glyph.Id == 0);

        Place("ที่a");
        Assert.Equal([true, false, false, true], Enumerable.Range(0, 4).Select(_layout.IsBoundary));
        Assert.Equal(20 * 0.88f, _layout.Glyphs[0].Size, 3);
        Assert.Equal(20 * 1.5f, _layout.PreferredHeight(0), 3);
    }

    [Fact]
    public void Tags_take_no_room_and_a_quad_takes_its_own()
    {
        const string text = "<color=#ff0000>a</color><quad size=20 width=1.5 height=1/><material=underline h=2><size=40>b</size></material>";
        Box[] boxes = Place(text).Boxes.ToArray();
        int[] shown = [text.IndexOf(">a") + 1, text.IndexOf("<quad"), text.IndexOf(">b") + 1];

        Assert.Equal(text.Length + 1, boxes.Length);
        Assert.Equal(shown, Enumerable.Range(0, text.Length).Where(i => boxes[i].Size != Vector2.Zero));
        Assert.Equal(30, boxes[shown[1]].Width, 3);
        Assert.Equal(20, boxes[shown[1]].Height, 3);
        Assert.Equal(boxes[shown[1]].Right, boxes[shown[2]].Left, 3);
        Assert.Equal([(Color.Hex(0xFF0000), 20f), (null, 40f)], _layout.Glyphs.ToArray().Select(glyph => (glyph.Color, glyph.Size)));
    }

    [Theory]
    [InlineData("<b>x</b>", false, 8)]
    [InlineData("<b>x", true, 1)]
    [InlineData("x</color>", true, 1)]
    [InlineData("1<2<b>3>", true, 5)]
    [InlineData("<nope>", true, 6)]
    [InlineData("<size=x>a</size>😀", true, 2)]
    public void What_is_no_tag_is_shown(string text, bool tags, int glyphs)
    {
        _settings.Tags = tags;
        Assert.Equal(glyphs, Place(text).Glyphs.Length);
    }

    [Fact]
    public void Capitals_are_centred()
    {
        _settings.Align = Alignment.Center;
        Assert.Equal(30 - 20 * 0.602f / 2, Place("H", 100, 60).Glyphs[0].Pen.Y, 2);
        Assert.Equal(50, _layout.Boxes[0].Center.X, 2);
    }

    [Theory]
    [InlineData("Claim all gifts", 1f, 60, 1f, 1)]
    [InlineData("Claim all gifts", 0.81f, 60, 0.8f, 1)]
    [InlineData("Claim all gifts", 0.61f, 60, 0.75f, 2)]
    [InlineData("Claim all gifts", 0.61f, 20, 0.6f, 1)]
    [InlineData("Unbreakable", 0.61f, 60, 0.6f, 1)]
    public void Too_long_it_shrinks_and_then_breaks(string text, float shareOfWidth, float height, float scale, int lines)
    {
        _settings.Fit = true;
        Place(text, WidthOf(text) * shareOfWidth, height);
        Assert.Equal(scale, _layout.Scale, 3);
        Assert.Equal(lines, _layout.LineCount);
    }

    [Fact]
    public void Wrapped_text_takes_the_largest_size_that_fits()
    {
        _settings.Wrap = true;
        _settings.Fit = true;
        _settings.MinScale = 0.5f;
        Place("word word word word", WidthOf("word word") * 0.91f, 50);
        Assert.Equal(0.9f, _layout.Scale, 3);
        Assert.Equal(2, _layout.LineCount);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)]
    public void An_ellipsis_ends_what_fits(bool wrap, int lines)
    {
        ushort ellipsis = Place("…").Glyphs[0].Id;
        _settings.Overflow = TextOverflow.Ellipsis;
        _settings.Wrap = wrap;
        Place("A name that is very much too long for its place", 100, 50);
        Assert.True(_layout.IsCut);
        Assert.Equal(lines, _layout.LineCount);
        Assert.Equal(ellipsis, _layout.Glyphs[^1].Id);
        Assert.InRange(_layout.Glyphs[^1].Pen.X + _settings.Font!.Advance('…', 20), 60, 100.1f);
    }

    [Fact]
    public void Even_digits_keep_a_counting_number_still()
    {
        Assert.NotEqual(WidthOf("1,111"), WidthOf("7,480"), 1);
        _settings.EvenDigits = true;
        Assert.Equal(WidthOf("1,111"), WidthOf("7,480"), 3);
    }
}
