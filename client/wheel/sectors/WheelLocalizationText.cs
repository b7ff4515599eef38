namespace Tidewarden.Client;

/// <summary>The text beside it shows what a sector gives.</summary>
public sealed class WheelLocalizationText : Component
{
    private Text? _txt;

    public string Content => Label.Value;

    private Text Label => _txt ??= Node.Require<Text>();

    public void SetContent(BetItemData data) => SetContent(data, data.multiple);

    public void SetContent(WheelItem item, int multiple)
    {
        Label.Value = item.GetTextOnWheel(multiple);
        if (item.type is not (WheelItemType.Money or WheelItemType.Energy or WheelItemType.Destiny)) SetWidth();
    }

    private void SetWidth()
    {
        Rect.SizeDelta = new Vector2(Label.PreferredWidth + 2 * Content.Length, Rect.SizeDelta.Y);
        Label.Align = Alignment.TopLeft;
    }
}
