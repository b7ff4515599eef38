using pb;

namespace Tidewarden.UnitTests;

public sealed class MainScreenRuleTests
{
    [Theory]
    [InlineData(UserCardScene.Rank, false, false, "add visit")]
    [InlineData(UserCardScene.Rank, false, true, "delete chat visit")]
    [InlineData(UserCardScene.Rank, true, true, "")]
    [InlineData(UserCardScene.Attack, false, true, "delete (chat) (visit)")]
    [InlineData(UserCardScene.FriendHelpUsing, false, false, "add (visit)")]
    [InlineData(UserCardScene.PrivateCaht, false, true, "delete (chat) visit")]
    [InlineData(UserCardScene.UnionMessage, false, true, "")]
    [InlineData(UserCardScene.UnionMessage, false, false, "add")]
    [InlineData(UserCardScene.DamageBuildBubble, false, false, "visit wanted")]
    [InlineData(UserCardScene.IslandChampion, false, true, "delete")]
    public void A_cards_buttons_follow_its_scene_with_the_locked_ones_in_brackets(UserCardScene scene, bool isSelf, bool isFriend, string expected)
    {
        CardButtons card = CardButtons.For(scene, isSelf, isFriend, canDelete: true);
        (bool IsShown, string Name)[] buttons =
        [
            (card.Add, "add"), (card.Delete, "delete"), (card.Chat, card.IsChatLocked ? "(chat)" : "chat"),
            (card.Visit, card.IsVisitLocked ? "(visit)" : "visit"), (card.Wanted, "wanted"),
        ];

        Assert.Equal(expected, string.Join(' ', buttons.Where(button => button.IsShown).Select(button => button.Name)));
    }

    [Theory]
    [InlineData(1, 0, "", "2 3 4 5 6")] // the early ones are not limited
    [InlineData(10, 0, "", "11 12 13")]
    [InlineData(10, 0, "11 13", "12 14 15")]
    [InlineData(10, 8, "", "11 12")]
    [InlineData(10, 99, "", "11")] // the next one, whatever the budget
    [InlineData(19, 0, "1 2 3 4 5 6", "20 7 8")]
    public void Islands_are_fetched_ahead_within_the_budget(int current, int fetched, string present, string expected) =>
        Assert.Equal(expected, string.Join(' ', IslandPreDownload.Choose(current, 20, fetched, id => !present.Split(' ').Contains($"{id}"))));

    [Theory]
    [InlineData(CameraStatus.Wheel, true, true, GuideID.ToPlayWheel)]
    [InlineData(CameraStatus.Wheel, false, true, GuideID.ToBuild)]
    [InlineData(CameraStatus.Build, true, true, GuideID.ToBuild)]
    [InlineData(CameraStatus.Build, true, false, GuideID.ToPlayWheel)]
    [InlineData(CameraStatus.Wheel, false, false, null)]
    [InlineData(CameraStatus.Seal, true, true, null)]
    public void The_idle_hint_prefers_the_present_page(CameraStatus view, bool canSpin, bool canBuild, GuideID? expected) =>
        Assert.Equal(expected, IdleHint.Choose(view, canSpin, canBuild));

    [Fact]
    public void A_seal_lands_by_weight_on_the_sectors_within_reach()
    {
        SealWeightConfig[] weights =
            [new() { ID = 1, Weight = 50 }, new() { ID = 2, Weight = 1 }, new() { ID = 3, Weight = 0 }, new() { ID = 4, Weight = 3 }];
        var chance = new Chance(new Random(1));
        int[] drawn = [.. Enumerable.Range(0, 400).Select(_ => SealRound.FilterIndex([1, 2, 3], weights, chance))];

        Assert.Equal([1, 3], drawn.Distinct().Order());
        Assert.InRange(drawn.Count(index => index == 3), 260, 340);
        Assert.Equal(7, SealRound.FilterIndex([7, 8], weights, chance));
    }
}
