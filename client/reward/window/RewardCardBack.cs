namespace Tidewarden.Client;

/// <summary>The ground of a reward's card, in the colour of its property, with the property's name at its foot.</summary>
public sealed class RewardCardBack : Component
{
    [Bound] private Image _face = null!;
    [Bound] private Text _caption = null!;
    [Bound] private SpriteCache _faces = null!;
    [Bound] private Sprite _textureNormal = null!;
    [Bound] private Sprite _textureVip = null!;

    /// <summary>Writes a card's main line: the name of what is one of a kind, else the amount.</summary>
    public static void WriteAmount(Text text, RewardDetailData entry)
    {
        if (!IsNamed(entry))
        {
            PropertyUtils.SetRewardNumText(text, entry);
            return;
        }

        bool isCounted = entry.PropertyKey is PropertyNames.Piece or PropertyNames.ShotBirdProp;
        text.Value = isCounted ? $"{NameOf(entry)} ×{entry.minNum}" : NameOf(entry);
    }

    /// <param name="alwaysNamed">For a card whose main line is the bare amount, also of what is one of a kind.</param>
    public void Show(RewardDetailData entry, bool vip = false, bool alwaysNamed = false)
    {
        _face.Sprite = vip ? _textureVip : _faces.Get(entry.PropertyKey) ?? _textureNormal;
        _caption.Value = entry is { PropertyKey: PropertyNames.GuardCard, SubKey: > 0 } ? GuardCardMgr.Instance.GetCardData(entry.SubKey).Name
            : !IsNamed(entry) ? PropertyUtils.GetCountedNameText(entry.PropertyKey, entry.SubKey, entry.maxNum)
            : alwaysNamed ? NameOf(entry)
            : "";
    }

    private static bool IsNamed(RewardDetailData entry) =>
        entry.PropertyKey is PropertyNames.WheelSkin or PropertyNames.HeadFrame or PropertyNames.Pet
            or PropertyNames.Piece or PropertyNames.ShotBirdProp;

    private static string NameOf(RewardDetailData entry) => PropertyUtils.GetPropertyNameText(entry.PropertyKey, entry.SubKey);
}
