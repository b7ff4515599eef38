namespace Tidewarden.Bench;

/// <summary>The same month, by somebody who has five dollars a day for the store.</summary>
internal static class MonthOfPaying
{
    public static void Run() => MonthOfPlay.Play(pays: true);
}
