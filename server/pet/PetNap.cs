namespace Tidewarden.Server;

/// <summary>The offer of a nap, which fills the mana of a pet that is too tired for the round at hand.</summary>
internal sealed class PetNap : Feature, IAdScene
{
    public IEnumerable<string> AdScenes => ["petSp"];

    public bool IsOpen(Player player, string scene) => Get<Pets>().Of(player).Owned.Count > 0;

    /// <summary>The client names the round by its sector. Of several tired pets the first of the list is refreshed.</summary>
    public ZALT_ERR Pay(AdClaim claim)
    {
        var rules = Get<PetRules>();
        PetState state = Get<Pets>().Of(claim.Player);
        Pet? tired = rules.Kinds.Where(kind => kind.IsActive && kind.Round == claim.Param).Select(kind => state.Find(kind.Id)).OfType<Pet>()
            .FirstOrDefault(pet => pet.Mana < rules.Of(pet).Cost);
        if (tired is null) return ZALT_ERR.EParamVerify;
        tired.Mana = rules.Of(tired).Mana;
        claim.Data["petData"] = new JsonObject { ["id"] = tired.Id, ["value"] = tired.Mana };
        return ZALT_ERR.Init;
    }
}
