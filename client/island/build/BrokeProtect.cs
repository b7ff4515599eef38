namespace Tidewarden.Client;

/// <summary>The help for a player whose island was wrecked while they were away. So far it only claims and shows the reward.</summary>
public static class BrokeProtect
{
    /// <summary>A routine. A refusal ends it without a word.</summary>
    public static IEnumerator Show(Param param)
    {
        HTTPOperation request = HTTP.Submit(param.RewardUrl);
        yield return GameStateUtils.ActiveLoadingUntil(request);
        JsonObject? reply = request.GetJsonData();
        if (reply.GetRequestRet() != 0) yield break;
        param.Reward = new RewardDisplayInfo(reply.GetJson("data"));
        param.Reward.Display(param.Reward.HasRewardToDisplay);
    }

    /// <summary>Opens the window UIBrokeProtect.</summary>
    public sealed record Param(int Level, string RewardUrl)
    {
        /// <summary>Null until the server has granted it.</summary>
        public RewardDisplayInfo? Reward { get; set; }
    }
}
