namespace Tidewarden.Client;

/// <summary>The player's own crown, while they subscribe.</summary>
public sealed class PrivilegeIcons : Component
{
    [Bound] private Node _vipIconGO = null!;
    [Bound] private Image _vipIconImage = null!;

    public void RefreshStatus() => _vipIconGO.SetActive(GameGeneralMiniLogicMgr.Instance.IsInSubscription);

    protected override void Awake()
    {
        _vipIconImage.Sprite = Global.Assets.nickAssets?.VipIconSprite;
        _vipIconImage.SetNativeSize();
    }
}
