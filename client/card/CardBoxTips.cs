namespace Tidewarden.Client;

/// <summary>Shows what is in a card box, for the rankings that have one among their rewards.</summary>
internal static class CardBoxTips
{
    private const float Width = 310, Margin = 50;

    /// <param name="text">Lies in the tip, which grows with it.</param>
    public static void ShowCardBox(this TapShowItem tip, Text text, Vector3 position, int boxId)
    {
        tip.Node.Position = position;
        text.Value = PropertyUtils.GetShopProductDescription(PropertyNames.GuardCardBox, boxId);
        tip.Rect.Size = new Vector2(Width, text.PreferredHeight + Margin);
        tip.Show();
    }
}
