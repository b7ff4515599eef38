namespace Tidewarden.Bench;

/// <summary><see cref="MonthOfPlay"/> with a player who has ten dollars a week for the store.</summary>
internal static class MonthOfPaying
{
    public static void Run() => MonthOfPlay.Play(pays: true);
}
