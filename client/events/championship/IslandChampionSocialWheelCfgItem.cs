namespace Tidewarden.Client;

/// <summary>A wheel result and what it scores.</summary>
public sealed class IslandChampionSocialWheelCfgItem : Component
{
    private const float WheelIconScale = 0.8f;

    private static readonly Vector3 ScoreIconScale = new(0.6f, 0.6f, 1);

    [Bound] private Image _eventImg = null!;
    [Bound] private Text _eventName = null!;
    [Bound] private Text _rewardNum = null!;
    [Bound] private SkinUI _skinUI = null!;

    /// <summary>Shown for "help" until the icon of the event's points has been loaded.</summary>
    [Bound] private Sprite _defaultScoreIconSprite = null!;

    public void SetContent(string name, int num)
    {
        _eventImg.Sprite = GetTypeIconSprite(name, out Vector3 scale);
        _eventImg.SetNativeSize();
        _eventImg.Node.LocalScale = scale;
        _rewardNum.Value = $"{num}";
        _eventName.Value = WheelMgr.GetSectorName(name, "IslandChampion.socialType." + name);
    }

    protected override void OnEnable() => _skinUI.SetupSkin();

    private Sprite? GetTypeIconSprite(string type, out Vector3 scale)
    {
        if (type == WheelItemType.Help && !WheelMgr.IsWheelEventCoverWheelHelpType)
        {
            scale = ScoreIconScale;
            return IslandChampionshipMgr.Instance.ScoreIconSprite ?? _defaultScoreIconSprite;
        }

        scale = Vector3.One;
        Sprite? icon = Wheel.Instance?.GetItemIconSprite(type, out scale);
        scale *= WheelIconScale;
        return icon;
    }
}

/// <summary>The points' icon in a text of the championship.</summary>
public sealed class IslandChampionIconSetter : RichTextPrefabSetterBase
{
    [Bound] private SkinUI _skinUI = null!;

    protected override void OnEnable() => _skinUI.SetupSkin();
}
