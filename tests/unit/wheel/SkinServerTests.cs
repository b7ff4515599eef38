using System.Text.Json.Nodes;
using pb;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class SkinServerTests : ServerTest
{
    private const string Type = "wheelBodySkin";

    public SkinServerTests() => Control("island 6", "unlock all", "set skinStamp 70");

    [Fact]
    public void A_skin_is_bought_once_and_only_an_owned_one_is_worn()
    {
        AssertCode(ZALT_ERR.ESkinUpdateFail, Client.Post("skin/wear", Skin(2)));
        AssertCode(ZALT_ERR.ESkinEmptyCfg, Client.Post("skin/exchange", Skin(99)));
        JsonObject tooDear = Client.Post("skin/exchange", Skin(6));
        AssertCode(ZALT_ERR.ESkinStampEnough, tooDear);
        Assert.Equal(70, (int)tooDear["data"]!["skinStamp"]!);

        AssertCode(ZALT_ERR.Init, Client.Post("skin/exchange", Skin(2)));
        AssertCode(ZALT_ERR.ESkinHave, Client.Post("skin/exchange", Skin(2)));
        Assert.Equal((10L, 0), (Amount("skinStamp"), Worn()));
        AssertCode(ZALT_ERR.Init, Client.Post("skin/wear", Skin(2)));
        Assert.Equal(2, Worn());
        AssertCode(ZALT_ERR.Init, Client.Post("skin/wear", Skin(0)));
        Assert.Equal(0, Worn());
    }

    [Fact]
    public void A_skin_that_is_won_twice_is_paid_in_stamps()
    {
        Control("grant wheelBodySkin-6 1", "grant wheelBodySkin-6 1", "grant skinStampBox 2");
        Assert.Equal(70 + 90 + 12, Amount("skinStamp"));
    }

    [Fact]
    public void A_seal_round_shows_the_skin_of_its_target()
    {
        Control("skin 4", "activity start seal 1h");
        ScriptedClient sealer = SignedIn("device-2");
        foreach (string line in (string[])["island 6", "unlock all"]) Server.Control.Run($"as {sealer.Uid} {line}");
        var wheel = sealer.Post<SealInfoRsp>("zhuanpan/sealGet", new Form { ["uid"] = Client.Uid });
        Assert.Equal((Type, 4), (wheel.Wear[0].Type, wheel.Wear[0].Id));
    }

    private static Form Skin(int id) => new() { ["type"] = Type, ["id"] = id };

    private int Worn() => (int)Client.Post("action/get/")["lists"]!.AsArray().First(entry => (string)entry!["id"]! == "skin")!["wear"]![0]!["id"]!;
}
