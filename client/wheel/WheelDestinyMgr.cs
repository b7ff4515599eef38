namespace Tidewarden.Client;

/// <summary>The jackpot sector.</summary>
public sealed class WheelDestinyMgr : ComponentSingleton<WheelDestinyMgr>
{
    private string _rewardType = "";

    public string GetCurrentTypeOnWheel() => "";

    public long GetCurrentValueOnWheel() => 0;

    /// <summary>What the last jackpot gave.</summary>
    public string GetRewardType() => _rewardType;

    public void ParseWheelData(JsonNode? json)
    {
    }

    public void Prepare(JsonNode? data) => _rewardType = data.GetString("subRewardType");

    /// <summary>A routine: shows the jackpot that was won.</summary>
    public IEnumerator WaitForLoadedAndPlay()
    {
        yield break;
    }
}
