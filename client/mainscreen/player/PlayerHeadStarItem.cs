namespace Tidewarden.Client;

/// <summary>The badge with the stars under a head, in the colours of the player's head frame.</summary>
public sealed class PlayerHeadStarItem : Component
{
    private const int TwoDigits = 10;
    private const float RightOfOneDigit = 18, RightOfMore = 12;

    [Bound] private Text _starNumText = null!;
    [Bound] private Image? _starBarImage;
    [Bound] private HorizontalLayout? _group;

    /// <summary>Without a bar the text keeps its own look.</summary>
    public static void SetStar(PlayerBaseData playerData, Text? starNumText, Image? starBarImage)
    {
        if (starNumText is null) return;
        starNumText.Value = $"{playerData.StarNum}";
        if (starBarImage is not { Node.Active: true }) return;
        starNumText.Color = Utils.GetColorByHex(UserCardMgr.GetHeadFrameData(playerData.HeadFrameId).StarNumColorHexString);
        starNumText.Effects = starNumText.Effects with { Outline = false };
        UserCardMgr.SetHeadStarBarSprite(playerData.HeadFrameId, starBarImage);
    }

    public void SetStar(PlayerBaseData playerData)
    {
        SetStar(playerData, _starNumText, _starBarImage);
        _group?.Padding = _group.Padding with { Right = playerData.StarNum < TwoDigits ? RightOfOneDigit : RightOfMore };
    }
}
