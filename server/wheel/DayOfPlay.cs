namespace Tidewarden.Server;

/// <summary>The energy that one player spends on a usual day. All that spins fill up is sized by it.</summary>
internal sealed class DayOfPlay : Feature
{
    public int Energy => Tables.Rows<Row>("DayOfPlay")[0].EnergyADay;

    /// <summary>The chance of a find for each energy that a spin takes, if a day is to bring so many.</summary>
    public double FindPercent(int findsADay) => findsADay * 100.0 / Energy;

    /// <summary>What a table states for each hundred energy of a day.</summary>
    public int Sized(int perHundred) => perHundred * Energy / 100;

    private sealed record Row(int EnergyADay);
}
