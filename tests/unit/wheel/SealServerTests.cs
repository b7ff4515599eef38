using System.Text.Json.Nodes;
using pb;
using Tidewarden.Server;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class SealServerTests : ServerTest
{
    private const long Pay = 276_000;

    public SealServerTests() => Control("island 5", "unlock all", "set money 0", "set tili 40", "activity start seal 1h");

    [Fact]
    public void A_throw_needs_its_round_an_offered_target_and_a_sector_and_pays_once()
    {
        AssertCode(ZALT_ERR.EUserWeaponSealNoSealTimes, Throw(1, 3));
        int target = (int)Spin("seal")["sealTarget"]!["uid"]!;

        AssertCode(ZALT_ERR.EUserWeaponSealNoUserData, Throw(Client.Uid, 3));
        AssertCode(ZALT_ERR.EUserWeaponSealNoUserData, Throw(target, 3, type: 1));
        AssertCode(ZALT_ERR.EParamVerify, Throw(target, 11));
        AssertCode(ZALT_ERR.EActionNotExpire, Client.Post("seal/actionCompensate"));
        AssertCode(ZALT_ERR.Init, Throw(target, 3));
        AssertCode(ZALT_ERR.EUserWeaponSealNoSealTimes, Throw(target, 5));

        Control("activity end seal");
        AssertCode(ZALT_ERR.EUserWeaponSealNoSealTimes, Client.Post("seal/actionCompensate"));
        Assert.Equal(Pay, Amount("money"));
    }

    [Fact]
    public void A_round_that_the_end_cuts_short_is_made_up_for_once()
    {
        int target = (int)Spin("seal")["sealTarget"]!["uid"]!;
        Control("activity end seal");

        AssertCode(ZALT_ERR.EUserWeaponSealNotJoinActi, Throw(target, 3));
        AssertCode(ZALT_ERR.Init, Client.Post("seal/actionCompensate"));
        AssertCode(ZALT_ERR.EUserWeaponSealNoSealTimes, Client.Post("seal/actionCompensate"));
        Assert.Equal(Pay, Amount("money"));
    }

    [Fact]
    public void A_round_whose_throw_never_arrived_is_paid_at_the_next_spin()
    {
        Spin("seal");
        Spin("shield");
        Assert.Equal(Pay, Amount("money"));
    }

    [Fact]
    public void A_wheel_takes_three_seals_which_are_spun_off_or_lapse_with_the_event()
    {
        Control("sealed 3", "sealed 5", "sealed 7");
        Assert.Throws<ControlException>(() => Control("sealed 1"));

        Assert.Equal(("unseal", 0L), ((string)Spin("3")["rewardType"]!, Amount("money")));
        Assert.Equal("money", (string)Spin("3")["rewardType"]!);

        Control("activity end seal", "activity start seal 1h");
        Assert.Equal("money", (string)Spin("5")["rewardType"]!);
    }

    [Fact]
    public void A_wheel_is_sealed_six_times_a_day_and_no_more()
    {
        int sealings = 0;
        while (sealings < 10 && Record.Exception(() => Control("sealed 3")) is null)
        {
            sealings++;
            Spin("3");
        }

        Assert.Equal(6, sealings);
    }

    [Fact]
    public void A_seal_takes_no_coins_from_the_round_that_its_sector_has_opened()
    {
        Control("next-target damage");
        JsonNode target = Spin("fire")["fireTarget"]!;
        Control("sealed 2");
        Assert.Equal(144_000, (long)Client.Shoot(target)["addMoney"]!);

        Spin("steal");
        Control("sealed 6");
        Assert.InRange((long)Client.Post("userweapon/steal/", new Form { ["id"] = 0 })["data"]!["nextTarget"]!["money"]!, 1, long.MaxValue);
    }

    [Fact]
    public void Made_up_players_hit_back()
    {
        Control("people-pace 1");
        for (int sector = 1; sector <= 10; sector++) Throw((int)Spin("seal")["sealTarget"]!["uid"]!, sector);
        Control("advance 3m");

        Assert.Contains("unseal", Enumerable.Range(1, 10).Select(sector => (string)Spin($"{sector}")["rewardType"]!));
    }

    [Fact]
    public void Made_up_players_leave_a_sector_free_and_some_of_a_days_seals_to_a_real_friend()
    {
        ScriptedClient sister = SignedIn("device-2");
        foreach (string line in (string[])["island 5", "unlock all", "set tili 40"]) Server.Control.Run($"as {sister.Uid} {line}");
        Server.Game.Transact(() => Server.Game.Get<Friendships>()
            .Link(Server.Game.Players.Get(Client.Uid), Server.Game.Players.Get(sister.Uid), FriendSource.Search));
        for (int filling = 0; filling < 3; filling++)
        {
            for (int sector = 1; sector <= 3; sector++) Record.Exception(() => Server.Control.Run($"as {sister.Uid} sealed {sector}"));
            Spin("seal");
            Throw(sister.Uid, 4, type: 2);
            Assert.Equal("unseal", Enumerable.Range(1, 4).Select(sector =>
            {
                Server.Control.Run($"as {sister.Uid} next-spin {sector}");
                return (string)sister.Post("zhuanpan/play/", new Form { ["multiple"] = 1 })["data"]!["rewardType"]!;
            }).ToArray()[^1]);
        }
    }

    private JsonNode Spin(string result)
    {
        Control("next-spin " + result);
        return Client.Post("zhuanpan/play/", new Form { ["multiple"] = 1 })["data"]!;
    }

    private JsonObject Throw(int uid, int sector, int type = 0) =>
        Client.Post("userweapon/seal/", new Form { ["sealUID"] = uid, ["type"] = type, ["sealZhuanpanID"] = sector });
}
