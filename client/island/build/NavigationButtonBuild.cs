namespace Tidewarden.Client;

/// <summary>The build page's button, which wears a badge while the island is on sale.</summary>
public sealed class NavigationButtonBuild : NavigationButtonNormal
{
    private Node _discountGo = null!;
    private Text _discountText = null!;
    private Routine? _countDown;

    private static IslandConfigObject? Config => Global.islandData.config;

    private static bool IsDiscountOnLine =>
        Config?.DiscountCfg is { TimeInDiscount: true, IsDiscountIsland: true } && Global.islandData.LeftLevelToBuild > 0;

    protected override void InitOperation()
    {
        base.InitOperation();
        _discountGo = Node.Find("Discount")!;
        _discountText = Node.Require<Text>("Discount/DiscountNum");
        Listeners.On(EventNames.NewIsland, SetDiscount);
        Listeners.On(EventNames.BuildingNumChanged, SetDiscount);
        Listeners.On(EventNames.NewDays, static () => EventCenter.Invoke(EventNames.BuildingNumChanged));
        SetDiscount();
    }

    private void SetDiscount()
    {
        _discountGo.SetActive(IsDiscountOnLine);
        _discountText.Value = $"-{Config?.DiscountCfg.DiscountRate}%";
        _countDown?.Stop();
        _countDown = IsDiscountOnLine ? Run(DiscountTimeCountDown()) : null;
    }

    private IEnumerator DiscountTimeCountDown()
    {
        while (IsDiscountOnLine) yield return Wait.Seconds(1);
        _countDown = null;

        // The cards and the count have the sale's prices too.
        EventCenter.Invoke(EventNames.BuildingNumChanged);
    }
}
