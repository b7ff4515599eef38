namespace Tidewarden.Client;

/// <summary>Says what notifications are good for, before the platform asks for the permission.</summary>
public sealed class NotificationPanel : UIWin
{
    protected override void OnAwake()
    {
        var frame = Node.Require<UISmallWin>("UISmallWin");
        frame.closeBtn.Clicked += CloseWithoutParam;
        frame.largeBtn.Clicked += () =>
        {
            NotificationContext.Instance.OpenPushAuthUI();
            Close();
        };
    }

    protected override void OnOpen(object? openParams) => NotificationContext.Instance.Report(ReportAction.PanelExposure);
}
