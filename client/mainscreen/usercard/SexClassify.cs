namespace Tidewarden.Client;

/// <summary>Shows a player's gender.</summary>
public sealed class SexClassify : Component
{
    public enum Sex { male, female }

    /// <summary>The picture for a card.</summary>
    public static Sprite? IconOf(Sex sex) => Global.Assets.userCardAsset?.GetSprite(sex == Sex.female ? SexName.Female : SexName.Male);

    public void SetSex(Sex sex) => Node.Require<Image>().Sprite = Global.Assets.nickAssets?.GetSexIcon((int)sex);

    public static class SexName
    {
        public const string Female = "Female", Male = "Male";
    }
}
