namespace Tidewarden.Client;

/// <summary>The seal that can be put on a wheel.</summary>
public sealed class WheelSealMgr : ComponentSingleton<WheelSealMgr>
{
    private readonly SealWheelInfo _wheelInfo = new();

    /// <summary>The seals of the wheel that is shown.</summary>
    public SealWheelInfo GetCurWheelInfo() => _wheelInfo;

    /// <summary>Marks a sealed sector, and says whether a seal sector stands in its place.</summary>
    public bool CheckItemStatus(int sectorId, Node item) => _wheelInfo.IsReplacedAsSeal(sectorId);

    /// <summary>Prepares the round of a spin's result; false when it cannot be played, which lets the wheel go at once. None can yet.</summary>
    public bool PrepareAttack(JsonNode? data) => false;

    /// <summary>A routine. The callback is told whether another player's wheel has come, and gets it.</summary>
    public IEnumerator RequestWheelInfo(int uid, Action<bool, SealWheelInfo?> callback, bool showErrorTips)
    {
        callback(false, null);
        yield break;
    }

    /// <summary>A routine: shows that wheel in place of the present one.</summary>
    public IEnumerator ResetWheel(SealWheelInfo info, bool changeSkin)
    {
        yield break;
    }

    public void Unseal(int sectorId, bool refresh)
    {
    }

    /// <summary>A routine: the round, at whose end the display and the navigation come back.</summary>
    public IEnumerator ToAttackScene()
    {
        GameStateMgr.Instance.UIMainVisible.SetValue(true, GameStateChannel.Seal);
        UINavigationPage.ShowNaviationPage(true, true);
        yield break;
    }

    [Push("sealedMsg")]
    private static IEnumerator OnSealed(JsonObject push)
    {
        yield return UIInform.Show(new InformDataSealed(push));
        MessageCenterMgr.Instance.systemRewardCount++;
        EventCenter.Invoke(EventNames.UpdateNoticeNum);
    }
}

/// <summary>The seals on one wheel.</summary>
public sealed class SealWheelInfo
{
    public List<int> ReplacedIds { get; } = [];

    public bool IsReplacedAsSeal(int sectorId) => ReplacedIds.Contains(sectorId);
}
