using System.Text.Json.Nodes;
using Tidewarden.Client;
using Tidewarden.Wire;

namespace Tidewarden.Play;

/// <summary>The calendar, the activity panel and the activities' reward window.</summary>
public static class ActivitySteps
{
    [Step("calendar", "before the start: activities come by the calendar, and it is this day of its three weeks (0.5 is the first Monday's noon)")]
    public static PlaySession Calendar(this PlaySession play, double day)
    {
        play.ServerOptions = play.ServerOptions with { Calendar = true };
        play.Server.Control.Run(FormattableString.Invariant($"cycle-day {day}"));
        return play;
    }

    [Step("close-greetings", "closes the windows that running activities open by themselves after the login, until none has come for two seconds")]
    public static PlaySession CloseGreetings(this PlaySession play)
    {
        play.Seconds(2);
        while (PopupMgr.Instance.PopupActive)
        {
            // One bulletin opens the next, under the same id.
            if (UIManager.Instance.CurrentWinId == WinID.UIBulletins) play.Key(Key.Escape);
            else play.Close(UIManager.Instance.CurrentWinId);
            play.Seconds(2);
        }

        return play;
    }

    [Step("claim-all", "presses through all pages of the activities' reward window")]
    public static PlaySession ClaimAll(this PlaySession play)
    {
        play.ExpectWindow(WinID.UIActivityReward);
        while (UIManager.Instance.IsWinOpened(WinID.UIActivityReward))
            play.Click("UI_ActivityReward/Claim").Seconds(3);
        return play;
    }

    [Step("expect-entrances", "a bar has exactly these entrances, from the top")]
    public static PlaySession ExpectEntrances(this PlaySession play, string bar, string rest)
    {
        return play.Until(() => Entrances() == rest, () => $"{bar} has \"{Entrances()}\"");

        string Entrances() => string.Join(' ', NodeSearch.Find(bar)?.Children.Select(entrance => entrance.Name) ?? []);
    }

    [Step("lock-activity", "the client's table of functions gets a row that opens the activity on this island")]
    public static PlaySession LockActivity(this PlaySession play, string id, uint island, bool unlocked = false)
    {
        const int bit = 31;
        FucUnlockMgr unlocks = FucUnlockMgr.Instance;
        Routine load = CoroutineProxy.Start(
            ConfigCenterMgr.Instance.RequestConfig<pb.FunctionUnlockConfigAry>(ConfigKeys.FunctionUnlockConfig, Extend));
        return play.Until(() => load.IsDone, () => "the table of functions has not come");

        void Extend(pb.FunctionUnlockConfigAry table)
        {
            pb.FunctionUnlockConfigAry longer = table.Clone();
            longer.Ary.Add(new pb.FunctionUnlockConfig { Id = id, Order = bit, Index = bit, PlanetId = island });
            unlocks.ParseFucUnlockConfig(longer);
            unlocks.GetUnlockDataById(id).IsUnlock = unlocked;
        }
    }

    [Step("activity-reward", "the server grants prizes (money 500 diamond 5), and the activities' window shows them; gems are rare")]
    public static PlaySession ActivityReward(this PlaySession play, string rest)
    {
        var info = new RewardDisplayInfo(JsonNode.Parse(play.Server.Control.Run("grant " + rest)));
        IEnumerable<bool> rare = info.commonRewardData.RewardList.Select(entry => entry.PropertyKey == PropertyNames.Diamond);
        CoroutineProxy.Start(UIActivityReward.Show(new UIActivityReward.Param(info, rare)));
        return play;
    }

    [Step("padlock-guide", "a guide under the dungeon's id leads through the panel to that banner")]
    public static PlaySession GuideToPadlock(this PlaySession play)
    {
        GuideMgr.Instance.StartGuide(new PadlockGuide());
        return play;
    }

    private sealed class PadlockGuide() : ActivityGuide(GuideID.Dungeon)
    {
        private const GuideTargetID Banner = GuideTargetID.WishTreeEntrance;

        protected override IEnumerator MainGuide()
        {
            yield return GuideInMainEntrance(GuideTargetID.ActionActivityEntrance);
            yield return Wait.Seconds(1);
            EventCenter.Invoke(EventNames.MoveToActivityItem, ActivityName.Dungeon);
            yield return Wait.Seconds(1);
            GuideMgr.Instance.SetTarget(Banner, NodeSearch.Find("Scroll/dungeon")!);
            yield return ShowFinger(Banner, Banner);
            yield return WaitFingerClickFinish();
        }
    }
}
