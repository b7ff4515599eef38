using System.Text.Json.Nodes;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

internal static class ScriptedRounds
{
    /// <summary>Spins, and plays an attack, a raid or a help to its end. Returns the spin's reply.</summary>
    public static JsonObject SpinAndPlay(this ScriptedClient client, int bet = 1)
    {
        JsonObject spin = client.Post("zhuanpan/play/", new Form { ["multiple"] = bet });
        JsonNode? target = spin["data"]?["fireTarget"];
        if (target is not null && (string?)spin["data"]!["rewardType"] == "help")
            client.Send("friendHelp/help", client.Complete(new Form { ["type"] = (int)spin["data"]!["type"]!, ["fUid"] = (int)target["uid"]! }));
        else if (target is not null) client.Shoot(target);
        else if (spin["data"]?["stealTarget"] is JsonArray) client.Post("userweapon/steal/", new Form { ["id"] = 0 });
        return spin;
    }

    /// <summary>Shoots at the first building that stands on the stranger's island, or at the one so many places after it.</summary>
    public static JsonObject Shoot(this ScriptedClient client, JsonNode target, int further = 0)
    {
        JsonArray buildings = target["planet"]!["building"]!.AsArray();
        int[] standing = [.. Enumerable.Range(0, buildings.Count)
            .Where(site => (int)buildings[site]!["lv"]! > 0 && (double)buildings[site]!["hp"]! > 0)];
        int slot = standing[further % standing.Length];
        return client.Post("userweapon/attack/", new Form { ["puid"] = (int)target["uid"]!, ["id"] = slot + 1, ["type"] = 0 });
    }
}
