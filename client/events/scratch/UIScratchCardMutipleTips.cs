namespace Tidewarden.Client;

/// <summary>What the multiplier is good for.</summary>
public sealed class UIScratchCardMutipleTips : UIWin
{
    [Bound] private Popup _panel = null!;

    protected override void OnOpen(object? openParams) => CoroutineProxy.Start(_panel.Show());

    protected override void OnClose()
    {
        base.OnClose();
        CoroutineProxy.Start(_panel.Hide());
    }
}
