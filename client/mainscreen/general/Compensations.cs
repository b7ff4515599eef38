namespace Tidewarden.Client;

/// <summary>What the player is owed for something that the game has withdrawn.</summary>
public sealed class CompensationInfo(string type)
{
    public string Type => type;

    /// <summary>Null until the server has named it.</summary>
    public RewardData? Reward { get; private set; }

    public void SetupReward(JsonNode? json) => Reward = new RewardData(json);
}

/// <summary>Asking for a compensation, and claiming it.</summary>
public static class Compensations
{
    extension(GameGeneralMiniLogicMgr manager)
    {
        /// <summary>A routine. After a failure the reward stays unset.</summary>
        public IEnumerator RequestCompensationDetail(CompensationInfo info)
        {
            return Request(URLs.GetCompensationInfo, info, data =>
            {
                if (data is not null) info.SetupReward(data);
            });
        }

        /// <summary>A routine. The callback gets what is to be displayed, or null after a failure.</summary>
        public IEnumerator RequestCompensationReward(CompensationInfo info, Action<RewardDisplayInfo?> callback) =>
            Request(URLs.GetCompensationReward, info, data => callback(data is null ? null : RewardMgr.Instance.GetRewardDisplayInfo(data)));
    }

    private static IEnumerator Request(string path, CompensationInfo info, Action<JsonNode?> answered)
    {
        HTTPOperation request = HTTP.Submit(path, new Form { ["id"] = info.Type }, processErrorCodeByDefault: true);
        using (Hold.Loading()) yield return request;
        answered(request.Data);
    }
}
