namespace Tidewarden.Client;

/// <summary>Help that friends give on the wheel.</summary>
public sealed class FriendHelpMgr : ComponentSingleton<FriendHelpMgr>
{
    /// <summary>A helper has left a gift that waits to be claimed.</summary>
    public bool HasGift { get; private set; }

    public bool IsGiftBoxFull { get; private set; }

    /// <summary>The kind of the help that is being given.</summary>
    public int SelectType { get; set; }

    public bool CanHelp(AttackTargetData target) => !target.limit;

    public void RefreshGift(JsonNode? push) => (HasGift, IsGiftBoxFull) = (true, push.GetInt("isFull") == 1);

    /// <summary>A routine. The callback gets the reply, or null when none came.</summary>
    public IEnumerator TryRequestUnfinishOnLogin(Action<JsonNode?> callback)
    {
        HTTPOperation request = HTTP.Submit(URLs.HelpReconnect);
        yield return request;
        callback(request.GetJsonData());
    }

    public void ReadyForHelp(JsonNode? data, int multiple)
    {
    }

    public void StartHelp()
    {
    }
}
