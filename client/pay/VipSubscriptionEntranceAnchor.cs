namespace Tidewarden.Client;

public enum SubscriptionEntranceType { Main }

/// <summary>Marks where the subscription's entrance stands. The subscription cannot be bought yet, so nothing is put there.</summary>
public sealed class VipSubscriptionEntranceAnchor : Component
{
    public void InitSetting(SubscriptionEntranceType type, Rect anchorTrans, bool needHideAnchor, ReportTernaryModuleID reportOpenType)
    {
    }
}
