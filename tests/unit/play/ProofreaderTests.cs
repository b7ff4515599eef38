using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class ProofreaderTests : SignedInTest
{
    [Theory]
    [InlineData("value='Fine'", null)]
    [InlineData("value='UI.pet.feed'", "raw key")]
    [InlineData("value='{0} left'", "raw key")]
    [InlineData("value='Try again.(124007)'", "raw key")]
    [InlineData("value='Far too many words' wrap='false' fit='false' overflow='spill'", "wide in a box")]
    [InlineData("value='Far too many words' wrap='false' fit='true' minScale='0.1'", "has shrunk")]
    [InlineData("value='Far too many words for two lines' wrap='true' fit='false' overflow='cut'", "is cut")]
    [InlineData("value='Meant.so'", null)]
    public void A_picture_of_the_game_notes_what_a_reader_would_stumble_over(string attributes, string? fault)
    {
        SignIn();
        Play.AllowedMisprints.Add("Meant");
        Template.Parse("Line", $"<template size='90 30'><Text size='22' {attributes}/></template>", Archives.Source)
            .Instantiate(Global.Canvas!.Popup.Node);
        Play.Picture("line");
        Assert.Equal(fault is null ? [] : [true], Play.Misprints.Keys.Select(line => line.Contains(fault ?? "")));
    }

    [Fact]
    public void A_picture_of_the_game_notes_a_text_that_a_button_covers()
    {
        const string Window = """
            <template rect="fill">
              <node name="Page" rect="fill">
                <node rect="center 0 0 200 30"><Text size="22" value="Half of it"/></node>
                <node rect="center 60 0 120 30"><Image/><Button/></node>
              </node>
              <UIWin/>
            </template>
            """;
        SignIn();
        Template.Parse("Window", Window, Archives.Source).Instantiate(Global.Canvas!.Popup.Node);
        Play.Picture("window");
        Assert.Contains("partly under", Assert.Single(Play.Misprints.Keys));
    }
}
