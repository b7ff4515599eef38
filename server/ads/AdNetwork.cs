namespace Tidewarden.Server;

/// <summary>
/// Stands in for an advertising network: it hands out ads for made-up harbour goods, and names what an impression would have earned. It asks
/// for nothing that would tell players apart.
/// </summary>
internal sealed class AdNetwork : Feature, IWebFeature
{
    private const int KeptSeconds = 3600;

    private string _next = AdPaths.Plays, _lastFilm = "";

    public string WebRoot => AdPaths.Root;

    public WebPage? Answer(WebCall call)
    {
        if (call.Path != AdPaths.Load) return null;
        bool isFilm = call.Fields.Text("kind") != AdPaths.Interstitial;
        string behaviour = _next;
        _next = AdPaths.Plays;
        if (behaviour is AdPaths.NoFill) return WebPage.Json(new { error = "No fill" });

        Row[] ads = [.. Tables.Rows<Row>("Ads").Where(row => row.Film == isFilm)];
        if (ads.Length > 1) ads = [.. ads.Where(row => row.Scene != _lastFilm)];
        Row ad = Dice.Pick(ads);
        if (isFilm) _lastFilm = ad.Scene;
        int kept = behaviour == AdPaths.Expires ? 5 : KeptSeconds;
        return WebPage.Json(new { scene = ad.Scene, group = ad.Group, revenue = ad.Revenue / 1_000_000m, currency = "USD", kept, behaviour });
    }

    [Command("next-ad", "what the next ad that is loaded does: no-fill, silent, hidden (never shows), broken (fails midway), "
        + "unpaid (no reward event), expires, or plays")]
    public void Arrange(string behaviour)
    {
        if (!AdPaths.Behaviours.Contains(behaviour))
            throw new ControlException($"An ad can be: {string.Join(", ", AdPaths.Behaviours)}.");
        _next = behaviour;
    }

    private sealed record Row(string Scene, bool Film, string Group, int Revenue);
}
