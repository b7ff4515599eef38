namespace Tidewarden.Client;

/// <summary>The rules of the gem maker. Their second block lists the makes, and their third tells how to get more of them.</summary>
public sealed class UIDiamondMakerRule : UIWin
{
    private const int MakesBlock = 1, TimesBlock = 2;

    [Bound] private Button _btnClose = null!;
    [Bound] private Template _rulePrefab = null!;
    [Bound] private Node _container = null!;
    [Bound] private Template _titlePrefab = null!;

    private static DiamondMakerMgr Mgr => DiamondMakerMgr.Instance;

    protected override void OnAwake()
    {
        _btnClose.Clicked += CloseWithoutParam;
        string[][] lines = UISimpleRuleWin.GetDoubleContsByLggKey("UI.DiamondMaker", out string[] titles) ?? [];
        lines[TimesBlock][0] = StringUtils.Format(lines[TimesBlock][0], Mgr.FreeTime, Mgr.AddTimePerPay);
        Node makes = RuleSections.Fill(_container, _titlePrefab, lines, titles)[MakesBlock].Node;
        for (int make = 0; make < Mgr.ConfigCount; make++)
            _rulePrefab.Instantiate<UIDiamondMakerRuleItem>(makes).Init(make);
    }
}

/// <summary>One make: its price, and the most that it can bring.</summary>
public sealed class UIDiamondMakerRuleItem : Component
{
    private const float IconScale = 0.5f;

    [Bound] private RichText _text = null!;

    public void Init(int index)
    {
        DiamondMakerMgr.Config make = DiamondMakerMgr.Instance.GetConfig(index);
        _text.Value = Language.GetText("UI.DiamondMaker.ruleForm1_0", index + 1) + Language.GetText("UI.DiamondMaker.ruleForm1_1", make.Consume)
            + $" {StringUtils.Format(Utils.DiamondRichTag, IconScale)} <color=#C26A00>{make.Max}</color>";
    }
}
