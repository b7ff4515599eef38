using System.Globalization;
using System.Text.Json.Nodes;
using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The build page, and the way from a finished island to the next.</summary>
public static class BuildSteps
{
    [Step("to-build-page", "presses the build tab, and waits until the cards stand")]
    public static PlaySession ToBuildPage(this PlaySession play) => play.Click("NavBuild").ExpectView("Build").Seconds(0.6);

    [Step("expect-built", "no purchase is under way; the scene has the server's island and buildings, and the top bar its coins and stars")]
    public static PlaySession ExpectBuilt(this PlaySession play, double limit = PlaySession.DefaultLimit)
    {
        return play.Until(() => BuildMgr.Instance is { IsRequesting: false, IsAllStartFlyComplete: true } && Shown() == Kept(),
            () => $"the screen shows {Shown()} and the server has {Kept()}", limit);

        static string Shown() => $"island {IslandSteps.OwnIsland()}, {Counter("Money")} coins, {Counter("Star")} stars";

        static string Counter(string name) => string.Concat(ExpectSteps.TextsAt($"UI_Main/{name}").FirstOrDefault("").Where(char.IsAsciiDigit));

        string Kept()
        {
            JsonNode island = JsonNode.Parse(play.Server.Control.Run("show"))!["island"]!;
            return $"island {island["id"]} {string.Join(',', island["buildings"]!.AsArray().Select(Slot))}, "
                + $"{play.Server.Control.Run("get money")} coins, {play.Server.Control.Run("get star")} stars";
        }

        static string Slot(JsonNode? building) => ((int?)building!["level"] ?? 0, (float?)building["hp"] ?? 0) switch
        {
            (var level, >= 1) => level.ToString(CultureInfo.InvariantCulture),
            (var level and > 0, > 0) => $"{level}d",
            _ => "r",
        };
    }

    [Step("sail", "from the last purchase of an island: takes the reward, confirms the new-island window, and waits for the wheel")]
    public static PlaySession Sail(this PlaySession play) =>
        play.Claim().Click("UINewIsland/Sail").HearStory().ExpectView("Wheel").ExpectWheelFree();

    /// <summary>The first card on the build page that can be bought now.</summary>
    public static UIBuildPartItem? AffordableCard() => World.ActiveNodes().Select(node => node.Get<UIBuildPartItem>()).OfType<UIBuildPartItem>()
        .FirstOrDefault(card => card is { IsEnoughToBuild: true, IsReachBuildingMaxLevel: false });

    /// <summary>The first voyage stops on the chart for a few words.</summary>
    public static PlaySession HearStory(this PlaySession play) =>
        Global.islandData.islandId == 1 ? play.ReadDialog("awake again").ReadDialog("Land ho") : play;
}
