namespace Tidewarden.Client;

public sealed class InformDataSealed : OnlineInformData
{
    public InformDataSealed(JsonNode? json) : base(HandleType.Sealed, json.GetString("name"))
    {
        Content = Language.GetText("LBSRV.TipsNew.sealed", PlaceholderName);
        SetHead(json);
    }
}

/// <summary>Somebody has sealed a sector of the player's wheel.</summary>
internal static class SealPushes
{
    [Push("sealedMsg")]
    private static IEnumerator OnSealed(JsonObject push)
    {
        yield return UIInform.Show(new InformDataSealed(push));
        MessageCenterMgr.Instance.systemRewardCount++;
        EventCenter.Invoke(EventNames.UpdateNoticeNum);
    }
}
