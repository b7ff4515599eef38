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

    [Fact]
    public void The_world_as_players_have_it_stays_whole_under_somebody_who_presses_anywhere()
    {
        using var play = new PlaySession();
        AnywherePlayer.Play(play, seed: 1, minutes: 3);
    }
}
