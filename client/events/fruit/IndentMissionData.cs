namespace Tidewarden.Client;

/// <summary>An order: some fruits of one kind, for a reward.</summary>
public sealed class IndentMissionData
{
    /// <summary>Stands for an order that does not exist.</summary>
    public IndentMissionData() => Reward = new RewardData();

    public IndentMissionData(JsonNode? json)
    {
        SubKey = json.GetInt("subType");
        MissionId = json.GetInt("id");
        NeedNum = json.GetInt("number");
        Reward = new RewardData(json.GetJson("reward"));
        RefreshStatus(json.GetInt("status") == (int)Status.Done);
    }

    public enum Status
    {
        Collecting,

        /// <summary>There is enough fruit.</summary>
        Reach,

        /// <summary>The reward was taken.</summary>
        Done,
    }

    /// <summary>The kind of fruit, from 1.</summary>
    public int SubKey { get; }

    public int MissionId { get; }

    public int NeedNum { get; }

    public Status MissionStatus { get; private set; }

    public RewardData Reward { get; }

    public int OwnNum => IndentMissionMgr.Instance.GetPropNum(SubKey);

    public string StringSchedule => $"{OwnNum}/{NeedNum}";

    public void RefreshStatus(bool isDone) => MissionStatus =
        isDone || MissionStatus == Status.Done ? Status.Done
        : OwnNum >= NeedNum ? Status.Reach
        : Status.Collecting;

    public void Finish() => MissionStatus = Status.Done;
}
