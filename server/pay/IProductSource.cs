namespace Tidewarden.Server;

/// <summary>A feature that sells something. Paying, limits and delivery are done for it; it hears of them by <see cref="Purchased"/>.</summary>
internal interface IProductSource
{
    /// <summary>What the catalogue lists. A gift bag is not among them: its feature tells the client of it.</summary>
    IEnumerable<Product> Listed(Player player) => [];

    /// <summary>Price and goods of one of its products, listed or not; null for another feature's.</summary>
    Product? Find(Player player, string pid) => Listed(player).FirstOrDefault(product => product.Pid == pid);

    /// <summary>Why the player may not buy it now; null if they may. It is asked before paying, never after.</summary>
    ZALT_ERR? Refusal(Player player, Product product) => null;
}

/// <summary>Raised for every purchase, when the goods have been given.</summary>
/// <param name="Data">What the client will be shown; a listener may add to it.</param>
/// <param name="Wishes">The client's further fields ("singleRecharge", "wheelPayPackage", "extend"), of which nothing has been checked.</param>
/// <param name="PaidAt">The delivery may come days later, if the client was closed before it.</param>
internal sealed record Purchased(Player Player, Product Product, int Count, JsonObject Data, Form Wishes, long PaidAt);
