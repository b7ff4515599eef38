namespace Tidewarden.Client;

/// <summary>The card collection.</summary>
public sealed class GuardCardMgr : ComponentSingleton<GuardCardMgr>
{
    public void CheckTriggerGuide()
    {
    }

    /// <summary>Starts fetching the pictures of the cards among the entries.</summary>
    public void DownloadCardPicture(List<RewardDetailData> entries)
    {
    }

    /// <summary>A routine: claims and shows the prizes of the sets that are complete.</summary>
    public IEnumerator CheckAndGetCompleteReward()
    {
        yield break;
    }

    [Push("guardCard")]
    private static IEnumerator OnReceiveFriendCard(JsonObject push) => UIInform.Show(new InformDataGuardCard(push));
}
