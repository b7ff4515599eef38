using System.Text.Json.Nodes;
using pb;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class SavingPotServerTests : ServerTest
{
    [Fact]
    public void The_pot_is_closed_until_its_function_is_open()
    {
        foreach (string path in (string[])["list/", "money/", "buy/"])
            AssertCode(ZALT_ERR.EMineShellForbidIncome, Client.Post("mineShell/" + path, new Form { ["money"] = 100 }));
    }

    [Fact]
    public void A_claim_takes_whole_hundreds_of_what_is_there_whatever_it_asks_for()
    {
        Open();
        Assert.Equal(50_000, (float)Pot()["getMoney"]!);
        foreach (long wrong in (long[])[0, -100, 99]) AssertCode(ZALT_ERR.EMineShellForbidIncome, Claim(wrong));
        Assert.Equal((300, 49_700), Paid(Claim(300)));
        Assert.Equal((49_700, 0), Paid(Claim(int.MaxValue)));
        AssertCode(ZALT_ERR.EMineShellForbidIncome, Claim(100));
    }

    // At grade 1 a hundred take 27 seconds.
    [Fact]
    public void A_client_whose_clock_runs_ahead_is_paid_and_the_pot_owes_the_difference()
    {
        Open();
        Control("mine grade 1", "mine fill 0");
        Now = Now.AddSeconds(25);
        Assert.Equal((100, -6), Paid(Claim(100)));
        Now = Now.AddSeconds(24);
        AssertCode(ZALT_ERR.EMineShellForbidIncome, Claim(100));
        Now = Now.AddSeconds(3);
        Assert.Equal((100, -5), Paid(Claim(100)));
    }

    [Fact]
    public void The_first_grade_is_free_and_brings_a_star_and_the_next_costs_coins()
    {
        Open();
        long stars = Amount("star");
        Assert.Equal(1, (int)Client.Post("mineShell/buy/")["data"]!["nowGrade"]!);
        Assert.Equal(stars + 1, Amount("star"));
        JsonObject refusal = Client.Post("mineShell/buy/");
        AssertCode(ZALT_ERR.ELessMoney, refusal);
        Assert.Equal(0, (long)refusal["data"]!["money"]!);

        Now = Now.AddHours(12);
        Assert.Equal(212_500, (float)Pot()["getMoney"]!, 1f); // what was there, and half of a day's 325,000
        Now = Now.AddDays(30);
        Assert.Equal(215_000, (float)Pot()["getMoney"]!);
        Control("mine grade 30", "set money 99999999");
        AssertCode(ZALT_ERR.EMineShellUpdate, Client.Post("mineShell/buy/"));
    }

    [Fact]
    public void The_pot_grows_with_the_island_from_the_next_visit_on()
    {
        Open();
        Control("mine grade 1", "mine fill 0", "island 9");
        Now = Now.AddHours(1);
        JsonNode pot = Pot();
        Assert.Equal((500, 325_000 / 24f), ((int)pot["scale"]!, (float)pot["getMoney"]!)); // the hour was one of the old island's
        Now = Now.AddHours(1);
        Assert.Equal((325_000 + 650_000) / 24f, (float)Pot()["getMoney"]!, 1f);
    }

    private void Open() => Control("island 4", "unlock mineShell", "set money 0");

    private JsonNode Pot() => Client.Post("mineShell/list/")["data"]!;

    private JsonObject Claim(long money) => Client.Post("mineShell/money/", new Form { ["money"] = money });

    /// <summary>How much came, and how much is left.</summary>
    private (long Paid, int Left) Paid(JsonObject reply)
    {
        AssertCode(ZALT_ERR.Init, reply);
        long total = (long)reply["data"]!["totalMoney"]!;
        Control("set money 0");
        return (total, (int)reply["data"]!["retain"]!);
    }
}
