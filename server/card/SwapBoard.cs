using System.Net;

namespace Tidewarden.Server;

/// <summary>The web page that lists who has a card, and what they would like for it.</summary>
internal sealed class SwapBoard : Feature
{
    private const int MostListed = 8;

    /// <param name="player">Whose album decides what the others can be offered; null for nobody.</param>
    public WebPage? Answer(PageWriter writer, Player? player, int cardId)
    {
        var book = Get<CardBook>();
        if (book.Find(cardId) is not { } card) return null;
        string NameOf(CardKind kind) => WebUtility.HtmlEncode(Tables.TextOf(writer.Language, kind.NameKey));

        bool IsThere(PlayerCard one) => one.IsMadeUp ? !one.IsAway(Clock.Now) : one.Uid != player?.Uid && one.IsRegular(Clock.Now);
        int[] people = [.. Players.Cards.Where(IsThere)
            .OrderBy(one => one.IsMadeUp)
            .ThenByDescending(one => player?.Friends.ContainsKey(one.Uid) == true)
            .ThenBy(one => Math.Abs(one.Stars - (player?.Stars ?? 0)))
            .Select(one => one.Uid)];

        // Made-up people find a second copy when they are asked for it.
        bool HasOne(Player one) => Get<Albums>().Of(one) is var album
            && (one.IsMadeUp ? album.Has(card) : album.Cards.GetValueOrDefault(cardId) is { Spare: > 0 });
        Player[] owners = [.. people.Select(Players.Get).Where(HasOne).Take(MostListed)];
        if (owners.Length == 0) return writer.Page("swaps", $"<p>{writer.Format("swaps.nobody", NameOf(card))}</p>");

        CardKind[] spare = player is null
            ? []
            : [.. book.All.Where(kind => Get<Albums>().Of(player).Cards.GetValueOrDefault(kind.Id) is { Spare: > 0 })];
        IEnumerable<string> offers = owners.Select(owner =>
        {
            CardKind? wanted = Array.Find(spare, kind => !Get<Albums>().Of(owner).Has(kind) && Get<CardPost>().Refusal(player!, owner, kind) is null);
            string wish = wanted is null ? writer["swaps.gives"] : writer.Format("swaps.wants", NameOf(wanted));
            return $"<h2>{WebUtility.HtmlEncode(owner.Name)}</h2><p>{owner.Uid} &middot; {wish}</p>";
        });
        return writer.Page("swaps", $"<p>{writer.Format("swaps.text", NameOf(card))}</p>" + string.Concat(offers));
    }
}
