namespace Tidewarden.Server;

/// <summary>What clients tell of themselves for the statistics. This server keeps none.</summary>
internal sealed class ClientReports : Feature
{
    [Path("report/client/")]
    public Reply Take(Player player, Form form) => Ok();
}
