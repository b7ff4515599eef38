using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>Lists, and the galleries of lists and small widgets.</summary>
public static class ListSteps
{
    private const int LeagueLength = 11;

    [Step("scroll", "puts a scroll view at this share of its way down")]
    private static void Scroll(PlaySession play, string path, double share)
    {
        Find<ScrollView>(path).VerticalPosition = 1 - (float)share;
        play.Frames(1);
    }

    [Step("fill-lists", "gives the lists of Gallery/Lists so many rows")]
    private static void FillLists(PlaySession play, int count)
    {
        TabSelectMain tabs = Find<TabSelectMain>("Container");
        FillRanking(tabs.Node.Require<VirtualList>("Ranking"), count);
        FillChat(tabs.Node.Require<VirtualList>("Chat"), count);
        new Node("States").Add<GameStateMgr>();
        var grid = tabs.Node.Require<TweenableGrid>("Grid");
        tabs.OnTabSelectChanged = _ =>
        {
            if (grid.IsRunning) grid.Run(grid.InitContent(8, FillPrize));
        };
        tabs.SetDefaultSelectIndex(0);
        play.Frames(1);
    }

    [Step("wire-widgets", "makes the buttons of Gallery/Widgets work")]
    private static void WireWidgets(PlaySession play)
    {
        Node page = NodeSearch.Find("Container")!;
        page.Require<UISwitcher>("Switch").Init(on: true, null);
        page.Require<Button>("Ask").Clicked += () => page.Require<TapShowItem>("Tip").Show();
        page.Require<Button>("Play").Clicked += () =>
        {
            page.Require<Image>("Track/Bar").ProgressTo(0.75f, 0.5f);
            page.Require<Text>("Count").NumberProgressTo(75, 0.5f);
            page.Require<FadeImage>("Fade").FadeOut();
        };
        var panel = page.Require<SliderPanel>("Drawer/Panel");
        page.Require<Button>("Slide").Clicked += () => panel.Run(panel.visible ? panel.Hide() : panel.Show());

        byte[] squares = [.. Enumerable.Range(0, 128 * 128)
            .SelectMany(i => (i / 32 + i / 128 / 32) % 2 == 0 ? [42, 144, 240, 255] : new byte[] { 255, 213, 72, 255 })];
        page.Require<Image>("Blur").Sprite = new Sprite(Texture.FromPixels(128, 128, squares));
        page.Require<GaussFuzzyTexture>("Blur").SetRidius = 12;
        play.Frames(1);
    }

    private static T Find<T>(string path) where T : class =>
        NodeSearch.Find(path)?.Get<T>() ?? throw new PlayFailure($"there is no {typeof(T).Name} at {path}");

    private static void FillRanking(VirtualList list, int count)
    {
        list.GetItemPrefabIndex = index => index % LeagueLength == 0 ? 1 : 0;
        list.OnRequestItem = item =>
        {
            if (item.PrefabIndex == 1)
            {
                item.Node.Require<Text>().Value = $"League {item.Index / LeagueLength + 1}";
                return;
            }
            item.Node.Require<Text>("Place").Value = $"{item.Index % LeagueLength}";
            item.Node.Require<Text>("Name").Value = $"Sailor {item.Index}";
            item.Node.Require<Text>("Amount/Label").Value = Utils.FormatNum(count - item.Index);
            item.Node.Require<Image>("Avatar/Head").Sprite = Global.GetHead(item.Index);
        };
        list.Rebuild(count);
    }

    private static void FillChat(VirtualList list, int count)
    {
        list.OnRequestItem = item =>
            item.Node.Require<Text>("Name").Value =
                $"Line {item.Index}." + string.Concat(Enumerable.Repeat(" Fair winds to you all!", item.Index * 7 % 6));
        list.OnInited = () => list.scrollRect.VerticalPosition = 0;
        list.Rebuild(count);
    }

    private static void FillPrize(Node prize, int index)
    {
        prize.Require<Text>("Amount").Value = $"{index + 1}";
        var button = prize.Require<Button>();
        button.ClearListeners();
        button.Clicked += () => prize.SetActive(false);
    }
}
