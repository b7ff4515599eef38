namespace Tidewarden.Client;

/// <summary>Opens the window UIUseMiniShieldTips, which runs the callback when the player confirms it.</summary>
public sealed record UIUseMiniShieldTipsOpenParam(Action? ConfirmCallback);

public sealed class UIUseMiniShieldTips : UIItemTips
{
    public Rect UseShieldRect => _confirmBtn.Rect;

    protected override void OnOpen(object? openParams) =>
        InitUI(Global.userData.MiniShield, "UseMiniShield", (openParams as UIUseMiniShieldTipsOpenParam)?.ConfirmCallback);
}
