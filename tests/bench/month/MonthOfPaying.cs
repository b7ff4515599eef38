namespace Tidewarden.Bench;

/// <summary>The same month, by somebody who has ten dollars a week for the store.</summary>
internal static class MonthOfPaying
{
    public static void Run() => MonthOfPlay.Play(pays: true);
}
