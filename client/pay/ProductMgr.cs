namespace Tidewarden.Client;

/// <summary>The catalogue of products.</summary>
public sealed class ProductMgr : ComponentSingleton<ProductMgr>
{
    /// <summary>Looks anew which local channels the player's country has. None has any yet.</summary>
    public void CheckLocalPayment() => Debug.LogWithTag(nameof(ProductMgr), $"{nameof(CheckLocalPayment)} {Global.userData.Country}");
}
