namespace Tidewarden.Client;

/// <summary>Opens the window UIBadmanTips, which runs the callback when the player confirms it.</summary>
public sealed record UIBadManTipsOpenParam(Action Callback);

/// <summary>Says what a wanted order does, and how many the player has.</summary>
public sealed class UIBadmanTips : UIWin
{
    [Bound] private Text _countText = null!;
    [Bound] private Button _confirmButton = null!;

    private UIBadManTipsOpenParam? _param;

    protected override void OnAwake() => _confirmButton.Clicked += () =>
    {
        Close();
        _param?.Callback();
    };

    protected override void OnOpen(object? openParams)
    {
        _param = openParams as UIBadManTipsOpenParam;
        _countText.Value = Language.GetText("Wanted.Tips.count", Global.userData.Wanted.Value);
    }
}
