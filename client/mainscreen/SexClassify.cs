namespace Tidewarden.Client;

/// <summary>Shows a player's gender.</summary>
public sealed class SexClassify : Component
{
    public enum Sex { male, female }

    public void SetSex(Sex sex) => Node.Require<Image>().Sprite = Global.Assets.nickAssets?.GetSexIcon((int)sex);
}
