namespace Tidewarden.Client;

/// <summary>A batch of orders, and the box for all of them. The next batch opens only after a wait.</summary>
public sealed class IndentMissionBatchData
{
    private long _leftTime, _backTime = NewDays.LocalTimeStamp;

    public enum Status
    {
        Collecting,

        /// <summary>Every order is done, and the box can be opened.</summary>
        Reach,

        /// <summary>The next orders are still to come.</summary>
        Waiting,

        /// <summary>There are no more.</summary>
        Done,
    }

    public Status BatchStatus { get; private set; }

    public List<IndentMissionData> ListMission { get; } = [];

    public RewardData Reward { get; private set; } = new();

    /// <summary>How many batches are left.</summary>
    public int RemainNum { get; private set; }

    /// <summary>What it costs not to wait, in gems.</summary>
    public int RefreshPrice { get; private set; }

    /// <summary>How often the wait can still be skipped.</summary>
    public int RemainNumByDiamond { get; private set; }

    /// <summary>How long the whole wait is, in seconds.</summary>
    public long CountDownTotal { get; private set; }

    public int MissionCount => ListMission.Count;

    public int DoneNum => ListMission.Count(mission => mission.MissionStatus == IndentMissionData.Status.Done);

    public float FloatMissionSchedule => MissionCount == 0 ? 0 : (float)DoneNum / MissionCount;

    public string StringMissionSchedule => $"{DoneNum}/{MissionCount}";

    /// <summary>Seconds until the orders come; may be negative.</summary>
    public long Countdown => _leftTime + _backTime - NewDays.LocalTimeStamp;

    public float FloatCountdownSchedule => CountDownTotal == 0 ? 1 : (float)(CountDownTotal - Countdown) / CountDownTotal;

    /// <summary>Something can be claimed.</summary>
    public bool HasAnyReward => BatchStatus switch
    {
        Status.Reach => true,
        Status.Waiting => false,
        _ => ListMission.Exists(mission => mission.MissionStatus == IndentMissionData.Status.Reach),
    };

    public void Parse(JsonNode? data)
    {
        JsonNode? reward = data.GetJson("reward");
        ListMission.Clear();
        ListMission.AddRange(reward.GetArray("simple").Select(mission => new IndentMissionData(mission)));
        Reward = new RewardData(reward.GetJson("final").GetJson("reward"));
        RefreshPrice = data.GetInt("price");
        ParseTime(data);
    }

    public void ParseTime(JsonNode? data)
    {
        RemainNum = data.GetInt("remainNum", RemainNum);
        _leftTime = data.GetLong("cdTime");
        _backTime = NewDays.LocalTimeStamp;
        CountDownTotal = data.GetLong("totalTime", CountDownTotal);
        RemainNumByDiamond = data.GetInt("cdNum");
        CalculateStatus();
    }

    public void CalculateStatus() => BatchStatus =
        RemainNum == 0 ? Status.Done
        : Countdown >= 1 ? Status.Waiting
        : DoneNum == MissionCount ? Status.Reach
        : Status.Collecting;

    /// <summary>After a change of the fruits of a kind.</summary>
    public void RefreshMissionStatus(int subKey)
    {
        foreach (IndentMissionData mission in ListMission.Where(mission => mission.SubKey == subKey))
            mission.RefreshStatus(false);
    }

    /// <summary>The order is done, and has used up fruit that others may have counted on.</summary>
    public void FinishMission(int id)
    {
        if (ListMission.Find(mission => mission.MissionId == id) is not { } done) return;
        done.Finish();
        RefreshMissionStatus(done.SubKey);
    }
}
