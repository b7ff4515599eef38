using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class KitTests : PlayTest
{
    [Fact]
    public void A_button_that_is_locked_and_freed_looks_as_it_did()
    {
        Play.Show("Gallery/Controls");
        Node node = Find("Offer");
        (string, Color) Look() => (node.Get<Image>()!.Sprite!.Name, node.Find("Face/Label")!.Get<Text>()!.Effects.OutlineColor);

        node.Get<Button>()!.Interactable = false;
        Assert.Equal(("kit/button-m-grey", Color.Hex(0x4F5D78)), Look());

        node.Get<Button>()!.Interactable = true;
        Assert.Equal(("kit/button-m-yellow", Color.Hex(0x8E4A0A)), Look());
    }

    [Fact]
    public void The_drop_down_opens_its_list_and_takes_the_choice()
    {
        Play.Show("Gallery/Controls");
        Dropdown dropdown = Find("Dropdown").Get<Dropdown>()!;
        dropdown.Options = [new("English"), new("Deutsch"), new("Français")];

        Play.Click("Dropdown").Frames(3);
        Vector2 item = World.ActiveNodes().Single(node => node.Get<Text>()?.Value == "Deutsch").ScreenPosition;
        Play.ClickAt(item.X, item.Y).ExpectText("Dropdown/Caption", "Deutsch");

        Assert.Equal(1, dropdown.Value);
    }

    [Fact]
    public void Rows_follow_each_other_in_and_are_whole_if_the_list_is_closed_meanwhile()
    {
        Play.Show("Gallery/Shop").Seconds(1);
        Node list = Find("Offers");
        float[] Alphas() => [.. list.Find("Content")!.Children.Select(row => row.Get<CanvasGroup>()!.Alpha)];

        list.SetActive(false);
        list.SetActive(true);
        Play.Frames(3);
        Assert.True(Alphas()[0] > Alphas()[1] && Alphas()[^1] == 0);

        list.SetActive(false);
        Assert.All(Alphas(), alpha => Assert.Equal(1, alpha));
    }

    private static Node Find(string name) => World.ActiveNodes().Single(node => node.Name == name);
}
