namespace Tidewarden.Client;

/// <summary>Payments through local channels.</summary>
public sealed class LocalPayManager : ComponentSingleton<LocalPayManager>
{
    public void ReportLocalPayData(ReportAction action, ReportModules modules, string extra)
    {
    }
}
