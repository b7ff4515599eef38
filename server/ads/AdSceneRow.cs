using System.Globalization;

namespace Tidewarden.Server;

/// <summary>A row of the table AdScenes, which says what its columns mean.</summary>
internal sealed record AdSceneRow(
    int Id, string Scene, int From, int Film, int Share, int Offers, int Rewards, string? Param, string? Sector, string? Prize, long Amount,
    bool Flat, string? Activity, bool Owned)
{
    /// <summary><see cref="Param"/> as a number; 0 where it is none.</summary>
    public int Number => int.TryParse(Param, CultureInfo.InvariantCulture, out int number) ? number : 0;
}
