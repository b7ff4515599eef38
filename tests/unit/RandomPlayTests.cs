using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class RandomPlayTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void The_game_stays_whole_under_a_player_without_a_plan(int seed)
    {
        using var play = new PlaySession();
        RandomPlayer.Play(play, seed, moves: 50);
    }
}
