namespace Tidewarden.Server;

/// <summary>A bag for reaching every fifth island, offered once on each.</summary>
internal sealed class AchievementBags : Feature, IActivity
{
    private const string Id = "achievePackage";
    private const int EveryIslands = 5;

    private enum Scene { Icon, Island }

    public IEnumerable<string> ActivityIds => [Id];

    private GiftBags Bags => Get<GiftBags>();

    // Listed without an offer too: the client asks for one only if it knows the activity.
    public bool List(Player player, ActivityRun run, JsonObject entry)
    {
        long showDuration = (long)(Bags.Of(Id)[0].Hours * 3600);
        entry.With(new { planetCfg = new[] { new { range = EveryIslands, minPlanet = EveryIslands, maxPlanet = 0, showDuration } } });
        if (Bags.Current(player, Id) is { } offer) entry.With(Describe(player, offer));
        else entry.With(new { remainShowTime = -1, isLimitTimes = 1 });
        return true;
    }

    [Path("pkg/achievement")]
    public Reply Ask(Player player, Form form)
    {
        if (Get<ActivityCalendar>().RunFor(player, Id) is null) return Refuse(ZALT_ERR.EPaypackageNotOpen);
        BagOffer? offer = Bags.Current(player, Id);
        bool isReached = form.Int("scene") == (int)Scene.Island && player.Island.Id % EveryIslands == 0;
        if (offer is null && isReached && player.Claims.TryOnce($"{Id}:{player.Island.Id}"))
            offer = Bags.Start(player, Bags.Next(player, Id));
        return offer is null ? Ok(new { dialog = 0 }) : Ok(Describe(player, offer).With(new { dialog = 1 }));
    }

    private JsonObject Describe(Player player, BagOffer offer) => Bags.Describe(player, offer).With(new
    {
        remainShowTime = offer.End - Clock.Now, remainTimes = offer.Left, limit = Bags.Of(Id).First(bag => bag.Pid == offer.Pid).Times,
        isLimitTimes = 1,
    });
}
