namespace Tidewarden.Client;

/// <summary>Chooses the pack that <see cref="UIQuickPayment"/> offers.</summary>
public abstract class QuickPaymentOpenParam(ShopType type)
{
    public ShopType Type => type;
    public ReportModules Modules { get; private set; } = new(ReportPrimaryModuleID.none);

    public abstract ShopListItem GetItem();

    public QuickPaymentOpenParam SetReport(ReportModules modules)
    {
        Modules = modules;
        return this;
    }
}

/// <param name="need">The coins that the player should have in all.</param>
public sealed class QuickPaymentMoneyParam(long need) : QuickPaymentOpenParam(ShopType.Money)
{
    public override ShopListItem GetItem() => ProductMgr.Instance.GetItemByMoney(need);
}

/// <param name="need">The energy that the player should have in all.</param>
public sealed class QuickPaymentEnergyParam(int need) : QuickPaymentOpenParam(ShopType.Energy)
{
    public override ShopListItem GetItem() => ProductMgr.Instance.GetItemByEnergy(need);
}

public sealed class QuickPaymentEnergyRecommendParam() : QuickPaymentOpenParam(ShopType.Energy)
{
    public override ShopListItem GetItem() => EnergyRecommendUtil.Instance.GetRecommend();
}
