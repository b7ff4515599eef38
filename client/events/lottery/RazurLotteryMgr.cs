namespace Tidewarden.Client;

/// <summary>The lottery event.</summary>
public sealed class RazurLotteryMgr : ComponentSingleton<RazurLotteryMgr>
{
    /// <summary>What a draw costs.</summary>
    public int CakeNum { get; private set; }

    public void UpdateCakeNum(int num) => CakeNum = num;

    public IEnumerator OpenRazurLotteryPanel() => UIManager.Instance.OpenWin(WinID.UIRazurLotteryPanel);

    [Broadcast(2002)]
    private static void HandleBroadcastMsg(JsonObject param) => Horn.Show(Language.GetText("RazurLottery.Broadcast",
        Text.Literal(param.GetString("username")), PropertyUtils.GetRewardDescription(new RewardData(param.GetJson("reward")))));
}
