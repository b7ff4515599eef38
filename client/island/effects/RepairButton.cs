namespace Tidewarden.Client;

/// <summary>The bubble over a damaged building: a tap pays for the repair.</summary>
public sealed class RepairButton : BuildingBubbleBase
{
    [Bound] private Button _button = null!;

    public override void Show(float endScale)
    {
        if (Visible) return;
        base.Show(endScale);
        GuideMgr.Instance.SetTarget(GuideTargetID.RepairButton, _button.Node, GuideTargetType.UI);
    }

    protected override void OnAwake() => _button.Clicked += () =>
    {
        if (Visible) BuildMgr.Instance.UpgradeItem(Index);
    };
}

/// <summary>On the build page, while nothing else has the screen, each damaged building has its bubble.</summary>
public sealed class RepairButtonPanel : BuildingBubblePanelBase
{
    protected override void OnStart() => Node.Require<Canvas>().Camera = Global.Camera?.GetCamera(GameCamera.Build);

    protected override void Update() => Visible = NavigationMgr.Instance.IsOnBuildPage && GameStateMgr.Instance.ContentEnabled;

    protected override bool IsShowBubble(int index) => IslandData.buildingDataList[index].IsDamaged;
}
