namespace Tidewarden.Bench;

/// <summary>The same month, by somebody who buys what the store offers.</summary>
internal static class MonthOfPaying
{
    public static void Run() => MonthOfPlay.Play(pays: true);
}
