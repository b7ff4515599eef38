namespace Tidewarden.Client;

/// <summary>Players' profile cards, and the frames around their heads.</summary>
public sealed class UserCardMgr : ComponentSingleton<UserCardMgr>
{
    /// <summary>A frame that the game does not know has the usual colours.</summary>
    public static HeadFrameData GetHeadFrameData(int id) => new();

    public static ReportTernaryModuleID GetReportModuleIdByScene(UserCardScene scene) =>
        scene == UserCardScene.FriendHelpUsing ? ReportTernaryModuleID.FriendHelp : ReportTernaryModuleID.none;

    /// <summary>The image takes the frame's own size, unless it is stretched over its parent.</summary>
    public static void SetHeadFrameSprite(int id, Image? image)
    {
        SetHeadResourceSprite(id, image, "HeadFrame");
        if (image is not null && image.Rect.AnchorMin == image.Rect.AnchorMax) image.SetNativeSize();
    }

    public static void SetHeadStarBarSprite(int id, Image? image) => SetHeadResourceSprite(id, image, "StarBar");

    private static void SetHeadResourceSprite(int id, Image? image, string prefix)
    {
        int builtIn = id == PlayerBaseData.DefaultVipHeadFrameId ? id : PlayerBaseData.DefaultHeadFrameId;
        image?.Sprite = Global.Assets.nickAssets?.GetHeadResource(prefix + builtIn) ?? image.Sprite;
    }
}
