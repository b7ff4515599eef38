namespace Tidewarden.Client;

/// <summary>Lists what an ad box may hold.</summary>
public sealed class UIShopADBox : UIWin
{
    [Bound] private Text _titleText = null!;
    [Bound] private Text _descText = null!;
    [Bound] private Skeleton _boxAnim = null!;
    [Bound] private Button _confirmButton = null!;

    /// <summary>More are copied from the first.</summary>
    [Bound] private List<RewardPreviewItem> _previews = [];

    internal static string TitleOf(string boxId) => Language.GetText($"UIShop.ADBoxUI.{boxId}.title");

    internal static void Dress(Skeleton box, string boxId)
    {
        box.Skin = boxId == ADBoxConfig.FirstBox ? "1" : "2";
        box.Node.Restart();
    }

    protected override void OnAwake() => _confirmButton.Clicked += CloseWithoutParam;

    protected override void OnOpen(object? openParams)
    {
        if (openParams is not ADBoxConfig box)
        {
            TopTip.Show(Language.GetText("UIShop.ADBoxUI.NoConfig"));
            Close();
            return;
        }

        _titleText.Value = TitleOf(box.BoxID);
        _descText.Value = Language.GetText("UIShop.ADBoxUI.Tip", box.RewardNum);
        Dress(_boxAnim, box.BoxID);
        box.RewardData.ShowByAutoLoadPreviewItem(_previews[0].Node, _previews[0].Node.Parent!, _previews);
    }

    [WindowSample(WinID.UIShopADBox)]
    private static ADBoxConfig Sample()
    {
        List<RewardDetailData> contents =
            [new(PropertyNames.Money, 50_000, 50_000), new(PropertyNames.Energy, 5, 5), new(PropertyNames.Diamond, 3, 3)];
        return new ADBoxConfig(ADBoxConfig.FirstBox, new RewardData(contents), 0, 2);
    }
}
