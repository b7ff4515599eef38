namespace Tidewarden.Server;

/// <summary>A film gives a tired pet all its mana back, so that it can help in the round that is open.</summary>
internal sealed class PetAds : Feature, IAdScene
{
    public IEnumerable<string> AdScenes => ["petSp"];

    /// <summary>The client names the round, by its sector. The pet that is furthest from its skill gets the mana.</summary>
    public ZALT_ERR Pay(AdClaim claim)
    {
        var rules = Get<PetRules>();
        Pet? tired = Get<Pets>().Of(claim.Player).Owned
            .Where(pet => rules.Kind(pet.Id) is { IsActive: true } kind && kind.Round == claim.Param && pet.Mana < rules.Of(pet).Cost)
            .MinBy(pet => pet.Mana - rules.Of(pet).Cost);
        if (tired is null) return ZALT_ERR.EPetFeedPetUpdate;
        tired.Mana = rules.Of(tired).Mana;
        claim.Data["petData"] = new JsonObject { ["id"] = tired.Id, ["value"] = tired.Mana };
        return ZALT_ERR.Init;
    }
}
