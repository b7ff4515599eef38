namespace Tidewarden.Client;

/// <summary>The kinds of gift bags, as the server names them.</summary>
public static class GiftBagType
{
    public const string FirstPay = "firstPay", SecondPay = "secondPay", ThirdPay = "thirdPay", Multi = "multiPay";
    public const string Super = "super", Achievement = "achievePackage";

    // Each belongs to a situation of the game.
    public const string Build = "build", Destory = "destroy", Tongjiling = "tongjiling", Slingshot = "slingshot", Pic = "pic", Card = "card",
        Guess = "guess";

    /// <summary>No bag, but the same pack of diamonds again: see the window UIPayExtraTimes.</summary>
    public const string Wheel = "wheel";

    /// <summary>Its purchase is told by the delivery alone.</summary>
    internal static bool IsScene(string type) => type is not (FirstPay or SecondPay or ThirdPay or Multi or Achievement or Super);
}
