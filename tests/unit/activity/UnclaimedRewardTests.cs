using System.Text.Json.Nodes;

namespace Tidewarden.UnitTests;

/// <summary>What a player has earned in an event, and has not claimed when they come back after its end.</summary>
public sealed class UnclaimedRewardTests : ServerTest
{
    [Theory]
    [InlineData("slingshot", "stock baby 2 2 2 1 1 1", "tili", 80 + 6)] // the best set, and then what is left
    [InlineData("pic", "stock piece 2 2 2 2 2 2 2 2 2", "tili", 70)]
    [InlineData("fruit", "stock fruit 9 9 9 9 9 9", "tili", 16)]
    [InlineData("scratchCard", "tickets 130", "scratchCard", 4)]
    [InlineData("bingoInvite", "somebody-joins 1", null, 0)] // a first friend brings the balls of one prize
    [InlineData("unionStarComp", "union-cup 100000", "tili", 100)]
    public void It_waits_as_a_gift(string activity, string earn, string? key, int amount)
    {
        Control("island 6 1 1 1 1 1", "unlock all", "union-join member Gull Watch", $"activity start {activity} 1h");
        Client.SignInAsGuest();
        Control(earn);
        Now = Now.AddDays(2).AddHours(2);
        JsonArray? gift = Client.SignInAsGuest()["system_reward"]?["reward"]?.AsArray();
        Assert.NotNull(gift);
        if (key is not null) Assert.Equal(amount, gift.Where(prize => (string)prize!["type"]! == key).Sum(prize => (int)prize!["num"]!));
        Client.Post("reward/action/");
        Assert.Null(Client.SignInAsGuest()["system_reward"]);
    }
}
