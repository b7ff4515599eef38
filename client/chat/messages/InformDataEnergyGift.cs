namespace Tidewarden.Client;

/// <summary>The notice that a gift of energy waits in the message center.</summary>
public sealed class InformDataEnergyGift : OnlineInformData
{
    public InformDataEnergyGift() : base(HandleType.EnergyGift, "") => Content = Language.GetText("LBSRV.TipsNew.GrantEnergyGift");

    /// <summary>The player has found it already.</summary>
    public override bool IsOutdated => MessageCenterMgr.Instance.systemRewardCount < 1;
}
