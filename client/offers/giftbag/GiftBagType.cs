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

    /// <summary>Whether it belongs to a situation of the game. The client tells the server when such a bag has been bought.</summary>
    internal static bool IsScene(string type) => type is not (FirstPay or SecondPay or ThirdPay or Multi or Achievement or Super);
}
