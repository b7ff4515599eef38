namespace Tidewarden.Client;

/// <summary>What one sector or pet does for the wheel challenge: a line for each deed.</summary>
public sealed class WheelEventIntroduceItem_Score : Component
{
    private const float SectorScale = 0.8f, PetScale = 1.2f;

    [Bound] private Sprite _defaultScoreIconSprite = null!;
    [Bound] private Image _typeIconImage = null!;
    [Bound] private Text[] _descriptions = [];
    [Bound] private Text[] _scores = [];
    [Bound] private UICdnImage[] _scoreIcons = [];

    public void SetItem(ActDataWheelEvent data, WheelEventScoreItemConfig config)
    {
        _typeIconImage.Sprite = GetTypeIconSprite(data, config.WheelType, out Vector3 scale);
        _typeIconImage.SetNativeSize();
        _typeIconImage.Node.LocalScale = scale;
        for (int i = 0; i < _descriptions.Length; i++)
        {
            bool isUsed = i < config.itemList.Count;
            _descriptions[i].Node.Parent!.SetActive(isUsed);
            if (!isUsed) continue;
            _descriptions[i].Value = Language.GetText($"WheelEvent.Description.Score.{config.itemList[i].Id}");
            _scores[i].Value = $"{config.itemList[i].Score}";
            WheelEventIcon.Show(_scoreIcons[i], data, _defaultScoreIconSprite);
        }
    }

    private Sprite? GetTypeIconSprite(ActDataWheelEvent data, string type, out Vector3 scale)
    {
        scale = new Vector3(SectorScale);
        if (type == WheelItemType.Help) return WheelEventMgr.Instance.EntranceIconSprite ?? _defaultScoreIconSprite;
        if (data.SubId is WheelEventId.ATTACK_PET or WheelEventId.STEAL_PET && !Wheel.Data.IsContainItem(type))
        {
            scale = new Vector3(PetScale);
            return PetAndPropSpriteAssets.GetSprite(type switch
            {
                "shark" => ConfirmMsgType.shark,
                "electricEel" => ConfirmMsgType.electricEel,
                "octopus" => ConfirmMsgType.octopus,
                _ => ConfirmMsgType.goldFish,
            });
        }

        Sprite? sector = Wheel.Instance?.GetItemIconSprite(type, out scale);
        scale *= SectorScale;
        return sector;
    }
}
