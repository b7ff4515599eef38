using System.Globalization;

namespace Tidewarden.Client;

/// <summary>The bubble over a damaged building: a tap pays for the repair. One of them also offers a part of the price for a film.</summary>
public sealed class RepairButton : BuildingBubbleBase
{
    private const string Scene = SceneSubsidyType.RepairBuilding;
    private const float OfferAside = 76;

    [Bound] private Button _button = null!;

    private readonly Listeners _listeners = new();
    private Node _subsidyButtonGO = null!;

    private bool IsOffered => Index == SceneSubsidyMgr.Instance.RandomRepairBuildingIndex && SceneSubsidyMgr.Instance.IsTriggerAble(Scene);

    public override void Show(float endScale)
    {
        if (Visible) return;
        base.Show(endScale);
        GuideMgr.Instance.SetTarget(GuideTargetID.RepairButton, _button.Node, GuideTargetType.UI);
        RefreshOffer();
    }

    protected override void OnAwake()
    {
        _button.Clicked += OnClick;
        _subsidyButtonGO = Node.Find("Scaled/SceneSubsidy")!;
        _subsidyButtonGO.Require<Button>().Clicked += OnClickSubsidy;
    }

    protected override void OnBubbleEnable() => _listeners.On(EventNames.RefreshSceneSubsidyStatus, RefreshOffer);

    protected override void OnBubbleDisable() => _listeners.Clear();

    private void RefreshOffer()
    {
        // On the side of the island's middle, or the entrances at the edge of the screen would cover it.
        bool isRight = Island.GetDamageConfig(Global.islandData.islandId, Index).X > 0;
        Rect offer = _subsidyButtonGO.EnsureRect();
        offer.AnchoredPosition = offer.AnchoredPosition with { X = isRight ? -OfferAside : OfferAside };
        _subsidyButtonGO.SetActive(IsOffered);
    }

    private void OnClick()
    {
        if (Visible) BuildMgr.Instance.UpgradeItem(Index);
    }

    private void OnClickSubsidy()
    {
        if (!Visible || !SceneSubsidyMgr.Instance.IsTriggerAble(Scene)) return;
        IslandData island = Global.islandData;
        long price = island.GetBuildingPrice(Index, island.buildingDataList[Index].level);

        // The reward is a percentage of the price. The server accepts only the amount that it works out itself, with the same precision.
        long amount = (long)(SceneSubsidyMgr.Instance.GetSceneData(Scene).reward.GetRewardByIndex(0).Num / 100f * price);
        SceneSubsidyMgr.Instance.Trigger(Scene, null, isAuto: false, amount.ToString(CultureInfo.InvariantCulture));
    }
}

/// <summary>On the build page, while nothing else has the screen, each damaged building has its bubble.</summary>
public sealed class RepairButtonPanel : BuildingBubblePanelBase
{
    protected override void OnStart() => Node.Require<Canvas>().Camera = Global.Camera?.GetCamera(GameCamera.Build);

    protected override void Update() => Visible = NavigationMgr.Instance.IsOnBuildPage && GameStateMgr.Instance.ContentEnabled;

    protected override bool IsShowBubble(int index) => IslandData.buildingDataList[index].IsDamaged;
}
