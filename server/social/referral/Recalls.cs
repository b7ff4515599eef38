namespace Tidewarden.Server;

/// <summary>What calling friends back pays: for each who returns, for calling all of them on one day, and in stages.</summary>
internal sealed class Recalls : Feature, IActivity, IListener<FriendReturned>
{
    private const string Id = "callBack", AllCalled = "recalledAll", Thanked = "returnsThanked";
    private const int LapsedAfterDays = 7, MostPaidADay = 10;
    private const int Locked = 0, Claimable = 1, Taken = 2;

    public IEnumerable<string> ActivityIds => [Id];

    private CallBackShowConfig Prizes => Tables.Get<CallBackShowConfigAry>(ConfigKeys.CallbackConfig).Ary
        .First(row => row.Id == Get<ActivityCalendar>().Row(Id).Sids[0]);

    private CallBackStageRewardItem[] Stages => [.. Prizes.StageReward.OrderBy(stage => stage.RewardNum)];

    [Path("callBackAction/getcallBackList")]
    public Reply List(Player player)
    {
        var state = player.State<RecallState>();
        return Ok().Beside(new
        {
            isCall = player.Claims.CountToday(AllCalled, Clock),
            friend = Callable(player).Select(card => new { uid = card.Uid }).ToArray(),
            callReward = Steps(state).With(new
            {
                succCallCount = state.Returned, round = state.Round,
                callReward = Waiting(player).Select(letter => new { uid = letter.From, id = letter.Id }).ToArray(),
            }),
        });
    }

    /// <summary>The client's word that it has called these friends. It counts only when the platform has told of each of them today.</summary>
    [Path("callBackAction/callBack")]
    public Reply Confirm(Player player, Form form)
    {
        int[] friends = [.. form.Text("fuid").Split(',').Select(uid => int.TryParse(uid, out int number) ? number : 0)];
        if (!Array.TrueForAll(friends, friend => Get<Returnings>().WasCalledToday(player, friend)))
            return Refuse(ZALT_ERR.ECallBackFriendListEmpty);
        return form.Int("isSendAll") == 1 && !Callable(player).Any() && player.Claims.TryToday(AllCalled, Clock)
            ? Ok(Rewards.Grant(player, PrizesOf(Prizes.SpeedReward)).ToJson())
            : Ok();
    }

    [Path("callBackAction/backReward")]
    public Reply ClaimReturn(Player player, Form form)
    {
        if (Waiting(player).FirstOrDefault(letter => letter.Id == form.Int("id")) is not { } letter)
            return Refuse(ZALT_ERR.EHasReward);
        Get<Mailbox>().Withdraw(player, other => other.Id == letter.Id);
        return Ok(Rewards.Grant(player, letter.Prizes).ToJson())
            .Beside(new { totalCall = Waiting(player).Any() ? 0 : player.Claims.CountToday(Thanked, Clock), maxCall = MostPaidADay });
    }

    [Path("callBackAction/callReward")]
    public Reply ClaimStage(Player player, Form form)
    {
        var state = player.State<RecallState>();
        CallBackStageRewardItem[] stages = Stages;
        int stage = form.Int("num", -1);
        if (stage < 0 || stage >= stages.Length) return Refuse(ZALT_ERR.EParamVerify);
        if (StatusOf(state, stage) != Claimable) return Refuse(ZALT_ERR.EHasReward);

        state.TakenStages.Add(stage);
        if (state.TakenStages.Count == stages.Length)
        {
            state.Round++;
            state.TakenStages.Clear();
        }

        return Ok(Rewards.Grant(player, PrizesOf(stages[stage].Reward)).ToJson())
            .Beside(new { success = true, round = state.Round, step = Steps(state) });
    }

    /// <summary>The reward is the message's, so it is paid once, wherever the player takes it.</summary>
    public void On(FriendReturned news)
    {
        if (news.Call != Returnings.Recall) return;
        news.Caller.State<RecallState>().Returned++;
        if (news.Caller.Claims.TryToday(Thanked, Clock, MostPaidADay))
            Get<Mailbox>().Post(news.Caller, new Letter(LetterKind.RecallReward) { From = news.Friend.Uid, Prizes = PrizesOf(Prizes.CallReward) });
    }

    private static Prize[] PrizesOf(IEnumerable<CommonRewardItem> items) => [.. items.Select(item => new Prize(item.Type, item.Num, item.Param))];

    private IEnumerable<PlayerCard> Callable(Player player) => Get<SocialCircles>().FriendsOf(player).Where(card =>
        card.IsAway(Clock.Now) && Clock.Now - card.SignedInAt > LapsedAfterDays * ServerClock.SecondsADay
        && !Get<Returnings>().WasCalledToday(player, card.Uid));

    private IEnumerable<Letter> Waiting(Player player) => Get<Mailbox>().Of(player).Where(letter => letter.Kind == LetterKind.RecallReward);

    private int StatusOf(RecallState state, int stage)
    {
        CallBackStageRewardItem[] stages = Stages;
        return state.TakenStages.Contains(stage) ? Taken
            : state.Returned - state.Round * stages[^1].RewardNum >= stages[stage].RewardNum ? Claimable
            : Locked;
    }

    private JsonObject Steps(RecallState state) =>
        new(Stages.Select((_, stage) => KeyValuePair.Create($"step{stage + 1}", (JsonNode?)StatusOf(state, stage))));

    [Saved("recalls")]
    private sealed class RecallState
    {
        /// <summary>Over all rounds.</summary>
        public int Returned { get; set; }

        /// <summary>A round ends when its last stage has been claimed.</summary>
        public int Round { get; set; }

        /// <summary>Of this round, from 0.</summary>
        public SortedSet<int> TakenStages { get; } = [];
    }
}
