namespace Tidewarden.Client;

/// <summary>For a build without any service: every film counts as watched at once.</summary>
public sealed class AdvertisingFakeSdk : AdvertisingSdk
{
    private const string Channel = "fakeSdk";

    public override void ShowRewardedAd(string sceneType)
    {
        base.ShowRewardedAd(sceneType);
        AdvertisingMgr.Instance.OnRewardedAdShow(Channel);
        AdvertisingMgr.Instance.OnPlayRewardedAdResult(
            canGetReward: true, isCancel: false, isCompleteActually: false, Channel, errorMsg: "", showFailTips: true);
    }
}
