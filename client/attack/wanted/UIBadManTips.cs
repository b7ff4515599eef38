namespace Tidewarden.Client;

/// <summary>Opens the window UIBadmanTips, which runs the callback when the player confirms it.</summary>
public sealed record UIBadManTipsOpenParam(Action? ConfirmCallback);

public sealed class UIBadManTips : UIItemTips
{
    protected override void OnOpen(object? openParams) =>
        InitUI(Global.userData.Wanted, "Wanted", (openParams as UIBadManTipsOpenParam)?.ConfirmCallback);
}
