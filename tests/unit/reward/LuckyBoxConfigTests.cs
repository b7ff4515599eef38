using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class LuckyBoxConfigTests
{
    [Fact]
    public void A_box_that_a_reward_names_is_asked_about_and_takes_its_own_look_once_that_has_come()
    {
        using var play = PlaySession.Start();
        play.SignIn();
        var item = GameAssets.Load<Template>("Common/RewardPreviewItem")!.Instantiate<RewardPreviewItem>(Global.Canvas!.Content.Node);
        item.SetItem(EffectSteps.LuckyBox(3, ""));
        EffectSteps.LuckyBox(9, "");
        Assert.EndsWith("lucky-box", item.Node.Require<Image>("Icon").Sprite!.Name);

        play.ExpectEvent(EventNames.OnPropIconBundleLoaded).Frames(1);
        LuckyBoxConfig config = SimpleActivityMgr.Instance.GetLuckyBoxConfig(3)!;
        Assert.Equal((1000, "Special prize! Won so far: 0 of 100."), (config.SpecialReward!.Num, config.SpecialRewardTips));
        Assert.True(config.Reward.GetRewardByIndex(0).IsRangeValue);
        Assert.Null(SimpleActivityMgr.Instance.GetLuckyBoxConfig(9));
        Assert.EndsWith("lucky_box_3/BoxIcon", item.Node.Require<Image>("Icon").Sprite!.Name);

        CoroutineProxy.Start(UILuckyBox.Show(new UILuckyBox.OpenParam(EffectSteps.LuckyBox(3, "heart 1"), null)));
        play.ExpectSound("GuardCardBoxAppear");
        Assert.Equal(1.06f, NodeSearch.Find("UILuckyBox")!.GetBelow<LuckyBoxFigure>()!.Node.LocalScale.X);
    }
}
