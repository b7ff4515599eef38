namespace Tidewarden.Client;

/// <summary>The card collection.</summary>
public sealed class GuardCardMgr : ComponentSingleton<GuardCardMgr>
{
    /// <summary>The collection's data has come, and the player has unlocked it.</summary>
    public bool CanShowEntrance { get; set; }

    /// <summary>How many cards a box of the type holds.</summary>
    public int GetGuardCardBoxNum(int type) => 1 << type;

    /// <summary>How many more it holds during the event of that name.</summary>
    public int GetExtraSendNum(int type) => 0;

    /// <summary>Of how many types of box that is true.</summary>
    public int GetExtraSendTypeNum() => 0;

    /// <summary>Some group that is open to the player lacks a card, but no more than so many.</summary>
    public bool IsAnyGroupJustLackFewCard(int cardNum) => false;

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
