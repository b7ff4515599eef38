namespace Tidewarden.Client;

/// <summary>The pop-up that sells one kind of item for diamonds.</summary>
public static class QuickBuyProp
{
    public enum SkinType { Orange, Red }

    /// <summary>A routine that ends once it stands. Nothing is on sale yet, which the player is told.</summary>
    public static IEnumerator Buy(string propertyName, ReportModules modules, SkinType type, RewardDetailData? rewardData, bool showVipOnClose)
    {
        ErrorCodeHelper.ProcessErrorCodeGenerally((int)pb.ZALT_ERR.EPropNotEnough);
        yield break;
    }
}
