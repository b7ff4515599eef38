namespace Tidewarden.Server;

/// <summary>The chat groups that chiefs bind to their unions on the social platform.</summary>
internal sealed class UnionGroups : Feature, IListener<UnionDisbanded>
{
    private const int LongestNumber = 64;

    private Unions Unions => Get<Unions>();

    /// <summary>Empty while none is bound. A new chief begins without one.</summary>
    public string GroupOf(Union union) => Shared.Find<Bound>(union.Key) is { } bound && bound.Chief == union.Chief.Uid ? bound.Number : "";

    /// <summary>The first one pays its prize, once for a player.</summary>
    [Path("family/bindGroup")]
    public Reply Bind(Player player, Form form)
    {
        if (Unions.Of(player) is not { } union) return Refuse(ZALT_ERR.EFamilyIdNotMatch);
        if (union.Chief.Uid != player.Uid) return Refuse(ZALT_ERR.EFamilyBindGroupNotPatriarch);
        string number = form.Text("groupNum");
        if (number.Length is 0 or > LongestNumber || number.Any(char.IsControl)) return Refuse(ZALT_ERR.EFamilyParams);
        switch (form.Text("bindType"))
        {
            case "bind":
                if (GroupOf(union) != "") return Refuse(ZALT_ERR.EFamilyStartToBindHadGroupNum);
                var bound = Shared.Get<Bound>(union.Key);
                (bound.Chief, bound.Number) = (player.Uid, number);
                if (player.Claims.TryOnce("unionGroup")) Rewards.Push(player, new Prize(Prop.Diamond, Get<UnionRules>().GroupGems));
                return Ok();
            case "unBind":
                if (GroupOf(union) != number) return Refuse(ZALT_ERR.EFamilyBindNotInGroup);
                Shared.Remove<Bound>(union.Key);
                return Ok();
            default:
                return Refuse(ZALT_ERR.EFamilyParams);
        }
    }

    public void On(UnionDisbanded news) => Shared.Remove<Bound>(news.Union.Key);

    [Saved("unionGroup")]
    private sealed class Bound
    {
        public int Chief { get; set; }
        public string Number { get; set; } = "";
    }
}
