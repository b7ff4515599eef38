namespace Tidewarden.Client;

/// <summary>Shows a rush reward that has been claimed. It flies to the counters when the window closes.</summary>
public sealed class UIRushIslandRewardPanel : UIWin
{
    private const string AnimEventParam_Stop = "stop";

    [Bound] private AnimEventTransmit _events = null!;
    [Bound] private Button _takeButton = null!;

    /// <summary>Its first child is the sample of the items.</summary>
    [Bound] private Node _rewardTrans = null!;

    private List<RewardPreviewItem> _rewardItemList = [];
    private RewardDisplayInfo? _rewardInfo;

    protected override void OnAwake()
    {
        _events.callBackString = OnAnimEvent;
        _takeButton.Clicked += CloseWithoutParam;
        _rewardItemList = _rewardTrans.AllBelow<RewardPreviewItem>();
    }

    protected override void OnOpen(object? openParams)
    {
        _rewardInfo = openParams as RewardDisplayInfo;
        if (_rewardInfo is null)
        {
            Debug.LogError("Wrong openParams to open UIRushIslandRewardPanel : " + openParams);
            Close();
            return;
        }

        AudioPlayer.Play("PieceGet.mp3");
        _rewardInfo.commonRewardData.ShowByAutoLoadPreviewItem(_rewardTrans.Children[0], _rewardTrans, _rewardItemList);
    }

    protected override void OnClose()
    {
        base.OnClose();
        if (_rewardInfo is not { } taken) return;
        _rewardInfo = null;
        taken.Collect();
    }

    private static void OnAnimEvent(string param)
    {
        if (param == AnimEventParam_Stop) AudioPlayer.Play("WheelEventReward.mp3");
    }

    [WindowSample(WinID.UIRushIslandRewardPanel)]
    private static RewardDisplayInfo Sample() =>
        new(new RewardData([new RewardDetailData(PropertyNames.Energy, 30, 30), new RewardDetailData(PropertyNames.Money, 200_000, 200_000)]));
}
