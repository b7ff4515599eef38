namespace Tidewarden.Client;

/// <summary>The amounts and icons that lie on the sectors, in the wheel's order.</summary>
public class WheelDynamicTexts : Component
{
    [Bound] public WheelLocalizationText[] txts = [];
    [Bound] public WheelItemIconSetter[] iconsSetter = [];
    [Bound] private WheelFace? _face;

    private readonly Listeners _listeners = new();

    public static void InitAniText(BetItemData?[] items, WheelLocalizationText[] texts)
    {
        for (int i = 0; i < Math.Min(Wheel.Data.items.Length, texts.Length); i++)
        {
            if (items.ElementAtOrDefault(i) is { } item) texts[i].SetContent(item);
        }
    }

    public void Init(WheelItem[] items, int multiple)
    {
        for (int i = 0; i < Math.Min(items.Length, txts.Length); i++)
        {
            txts[i].SetContent(new BetItemData(items[i], multiple));
            if (i < iconsSetter.Length) iconsSetter[i].SetIcon(items[i]);
        }

        _face?.Show(items);
    }

    /// <summary>Draws the player's own wheel, unless a seal round is showing another.</summary>
    public void RefreshUI()
    {
        if (WheelSealMgr.Instance?.AttackStatus is null or WheelSealMgr.Status.Default)
            Init(Wheel.Data.items, BetData.Multiple);
    }

    public WheelLocalizationText? Item(int index)
    {
        if (index >= 0 && index < txts.Length) return txts[index];
        Debug.LogError("get wheelDynamicText out of range");
        return null;
    }

    public Node? GetPos(int index) => Item(index)?.Node.Parent;

    public WheelItemIconSetter? GetIconByType(string type) => Array.Find(iconsSetter, icon => icon.GetIconType() == type);

    public void HideDestinyEngryIcon() => GetIconByType(WheelItemType.Destiny)?.HideIcon();

    /// <summary>Side by side the icons are drawn in one go, and under all the texts.</summary>
    public void InsertAndSortIconToTransform(Node target)
    {
        for (int i = 0; i < iconsSetter.Length; i++)
        {
            iconsSetter[i].Node.SetParent(target, keepWorldPlace: true);
            iconsSetter[i].Node.SiblingIndex = i;
        }
    }

    protected override void OnEnable()
    {
        _listeners.On(EventNames.RefreshWheelItemShow, RefreshUI);
        _listeners.On(EventNames.IslandChampionStatusChange, RefreshUI);
        _listeners.On<string>(EventNames.SkinUIDownloadComplete, skin =>
        {
            if (skin == "starComp") RefreshUI();
        });
        _listeners.On<string>(EventNames.RefreshActivityStatus, activity =>
        {
            if (activity is ActivityName.WheelEvent or ActivityName.IslandChampion) RefreshUI();
        });
    }

    protected override void OnDisable() => _listeners.Clear();
}
