using System.Globalization;

namespace Tidewarden.Server;

/// <summary>Control commands that put a player into any place in a union. The client hears of each as it would in play.</summary>
internal sealed class UnionCommands : Feature
{
    private const long SecondsThere = 7L * ServerClock.SecondsADay;

    private Unions Unions => Get<Unions>();

    [Command("union-join", "puts the player into a union, a week ago, at a position (union-join elder Gull Watch); "
        + "without a name or id into the first with room")]
    public string Join(Player player, string position = "member", string union = "")
    {
        if (Unions.Of(player) is { } left) Get<UnionOffices>().Leave(left, player);
        bool IsMeant(Union one) => union == "" ? !Get<UnionRules>().IsFull(one) : one.Name == union || one.Key == union;
        Union found = Unions.All().Find(IsMeant) ?? throw new ControlException($"There is no union \"{union}\".");
        Unions.Admit(found, player);
        found.Member(player.Uid)!.JoinedAt -= SecondsThere;
        Unions.Tell(found, player, UnionPosition.Member, "AgreeJoin");
        if (position != "member") Appoint(player, position);
        return found.Name;
    }

    [Command("union-appoint", "gives the player a position in their union: chief, deputy, elder or member")]
    public void Appoint(Player player, string position)
    {
        Union union = UnionOf(player);
        UnionPosition to = FriendCommands.Parse<UnionPosition>(position);
        UnionMember own = union.Member(player.Uid)!;
        if (own.Position == to || to == UnionPosition.None) return;
        if (own.Position == UnionPosition.Chief)
        {
            if (union.Members.Count == 1) return;
            UnionMember heir = union.Members.Where(member => member != own).MinBy(member => member.Position)!;
            Get<UnionOffices>().HandOver(union, heir);
        }

        UnionMember? holder = union.Members.Find(member => member != own && member.Position == to);
        if (holder is not null && to != UnionPosition.Chief)
        {
            if (Get<UnionOffices>().Appoint(union, own, to) == ZALT_ERR.Init) return;
            Get<UnionOffices>().Appoint(union, holder, UnionPosition.Member);
        }

        if (own.Position != to) Get<UnionOffices>().Appoint(union, own, to);
    }

    [Command("union-applicant", "so many free made-up players ask to join the player's union; answers with their uids")]
    public string Apply(Player player, int count = 1)
    {
        Union union = UnionOf(player);
        UnionJoinOption option = union.JoinOption;
        union.JoinOption = UnionJoinOption.NeedApprove;
        int[] waiting = [.. UnionApplications.WaitingFor(union)];
        List<int> applicants = [];
        foreach (PlayerCard card in Get<UnionCrews>().Free(union).Where(card => !waiting.Contains(card.Uid)).Take(count))
        {
            if (Get<UnionApplications>().Apply(Players.Get(card.Uid), union) == ZALT_ERR.Init)
                applicants.Add(card.Uid);
        }

        union.JoinOption = option;
        return string.Join(' ', applicants);
    }

    [Command("union-contribute", "adds contribution by the player, as a deed of theirs would")]
    public void Contribute(Player player, long amount)
    {
        long before = player.Amount(UnionContributions.Contribution);
        Get<UnionContributions>().Add(player, amount);
        Rewards.PushTotal(player, UnionContributions.Contribution, before, player.Amount(UnionContributions.Contribution));
    }

    [Command("union-remove", "an officer removes the player from their union")]
    public void Remove(Player player) => Get<UnionOffices>().Remove(UnionOf(player), player);

    [Command("union-depose", "the player, who is chief, is replaced as after a long absence")]
    public void Depose(Player player)
    {
        Union union = UnionOf(player);
        if (union.Chief.Uid != player.Uid || union.Members.Count == 1)
            throw new ControlException("The player is no chief, or has no crew.");
        UnionMember next = union.Members.Where(member => member != union.Chief).MinBy(member => member.Position)!;
        Get<UnionOffices>().Depose(union, next);
    }

    [Command("union", "answers with the player's union: id, name, position, members, level and contribution")]
    public string Show(Player player)
    {
        if (Unions.Of(player) is not { } union) return "none";
        UnionPosition position = union.Member(player.Uid)!.Position;
        int level = Get<UnionRules>().LevelOf(union);
        return string.Create(CultureInfo.InvariantCulture,
            $"{union.Id} \"{union.Name}\" {position} {union.Members.Count} {level} {union.Contribution}");
    }

    private Union UnionOf(Player player) => Unions.Of(player) ?? throw new ControlException("The player is in no union.");
}
