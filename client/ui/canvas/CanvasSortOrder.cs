namespace Tidewarden.Client;

/// <summary>Gives the canvas on its node its place among the game's canvases.</summary>
public sealed class CanvasSortOrder : Component
{
    // From the back to the front.
    private static readonly Order[] sort = [Order.Game, Order.Guide, Order.Loading, Order.Login, Order.Tip, Order.Update, Order.Splash];

    [Bound] public Order order;

    public enum Order { Game, Login, Guide, Loading, Tip, Update, Splash }

    public static int GetSortingOrder(Order order) => Array.IndexOf(sort, order);

    protected override void Awake() => Node.Require<Canvas>().Order = GetSortingOrder(order);
}
