namespace Tidewarden.Client;

/// <summary>Gift bags offered for an achievement.</summary>
public sealed class AchieveGiftBagMgr : ComponentSingleton<AchieveGiftBagMgr>
{
    public GiftBagData Data { get; set; } = new("");
    public int RemainTimes { get; set; }
    public bool CanShow => Data.productID != "" && ActivityCenterMgr.Instance.GetActDataByID(ActivityName.AchievePackage).IsActive;

    public void ShowAchieveGiftBagPanel(AchieveSceneOpenType openType)
    {
        if (openType == AchieveSceneOpenType.Island && !ActivityCenterMgr.Instance.IsActivityShow("achievePackage")) return;
        CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UIGiftBagConfigurableNewSpecial, null, openType));
    }
}

public enum AchieveSceneOpenType { Icon, Island }
