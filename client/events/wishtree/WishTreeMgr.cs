namespace Tidewarden.Client;

/// <summary>The wish tree event.</summary>
public sealed class WishTreeMgr : ComponentSingleton<WishTreeMgr>
{
    /// <summary>The player's wish balls.</summary>
    public int WishPropNum { get; set; }

    public IEnumerator OpenWin() => UIManager.Instance.OpenWin(WinID.UIWishTree);

    [Broadcast(2001)]
    private static void HandleBroadcastMsg(JsonObject param) =>
        Horn.Show(Language.GetText("WishTree.EntireWish.TopTips", Text.Literal(param.GetString("name"))));

    [PushedReward(PropertyNames.WishBall)]
    private static void OnWishBallsCollected(JsonNode? data) => Instance.WishPropNum = data.GetInt("wishBall", Instance.WishPropNum);
}
