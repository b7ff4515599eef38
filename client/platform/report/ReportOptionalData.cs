namespace Tidewarden.Client;

/// <summary>The record of something that the player did or saw.</summary>
public sealed class ReportOptionalData(
    ReportAction action, ReportOperationType operateType, ReportModules modules, ReportPartnerType partnerType = ReportPartnerType.None)
    : ReportDataBase(TableName)
{
    public const string TableName = "t_user_action";

    public string? PropId;
    public int IconId;
    public long PropNum;
    public float OriginalPrice;
    public float Price;
    public string GiftDetail = "";
    public ReportModules modules = modules;
    public ReportAction Action = action;
    public ReportOperationType OperateType = operateType;
    public string ExtraField = modules.ExtraData;
    public ReportPartnerType PartnerType = partnerType;

    public int ModelID { get; set; }

    public void SetProp(string propertyName) => PropId = ReportHelper.TransformPropId(propertyName);

    public void SetProp(ShopListItem item)
    {
        PropId = ReportHelper.TransformPropId(item);
        PropNum = item.reward.RewardCount > 0 ? 1 : item.BuyNumTotal;
    }

    public void SetProp(GiftBagData item)
    {
        PropId = $"{ReportHelper.TransformPropId(item)}";
        ModelID = item.ModelID;
    }

    public void SetGiftDetail(ShopListItem item) => SetGiftDetail(item.PropName);

    public void SetGiftDetail(string propertyName) => GiftDetail = ReportHelper.TransformPropId(propertyName);

    public void SetExtraField(string text) => ExtraField = text;

    public void SetModelID(int modelId) => ModelID = modelId;

    public override string FormatContent() => Join(
        PlayerBlock(), modules.module1, modules.module2, modules.module3, Action, PropId, IconId, PropNum, OperateType,
        OriginalPrice, Price, GiftDetail, ExtraField, PartnerType, ModelID);
}
