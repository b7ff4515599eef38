namespace Tidewarden.UnitTests;

public sealed class TutorialTableTests : IDisposable
{
    private const string Init = @"1 | 1 | 0\|1\|0\|0\|0\|6000,1,182000 |", Plot = "| 2 | 1,Hello |";

    private readonly ContentFixture _content = new();

    public void Dispose() => _content.Dispose();

    [Theory]
    [InlineData($"{Init}; 2 | 4 | 1 |; 3 | 6 | 1 |; 4 {Plot}", 0, "")]
    [InlineData($"{Init}; 3 {Plot}", 2, "step 2 is missing")]
    [InlineData($"1 {Plot}", 0, "the init row")]
    [InlineData($@"1 | 1 | 0\|0\|6000,1,182000 |; 2 {Plot}", 1, "expected 5 buildings")]
    [InlineData($@"1 | 1 | 0\|0\|0\|0\|0\|6000,1,181999 |; 2 {Plot}", 1, "a cash king needs")]
    [InlineData($@"{Init}; 2 | 6 | 1 | 0\|181999; 3 {Plot}", 2, "a cash king needs")]
    [InlineData($"{Init}; 2 | 6 | 3 |; 3 {Plot}", 2, "no sector 3")]
    [InlineData($"{Init}; 2 | 6 | 2 |; 3 {Plot}", 2, "extraParam must be two numbers")]
    [InlineData($"{Init}; 2 | 6 | 1 |; 3 | 6 | 1 |; 4 {Plot}", 3, "no energy")]
    [InlineData($"{Init}; 2 | 4 | 1 |; 3 | 4 | 3 |; 4 {Plot}", 3, "the player has 1000")]
    [InlineData($"{Init}; 2 | 5 | 2 |; 3 {Plot}", 2, "is whole")]
    [InlineData($"{Init}; 2 | 3 | 2 |; 3 {Plot}", 2, "not finished")]
    [InlineData($"{Init}; 2 | 2 | 1,Goodbye |", 2, "no key")]
    [InlineData($"{Init}; 2 | 4 | 1 |", 2, "must be a plot")]
    public void A_table_that_would_strand_a_player_is_refused_at_its_row(string rows, int row, string reason)
    {
        string prices = string.Join(", ", Enumerable.Repeat("{buildingPrice: [5000, 6000, 7000, 8000, 9000]}", 5));
        string[] faults = _content.With("texts/en/tutorial.txt", "Hello = Hello")
            .With("tables/Planet.txt", $"planetId | buildingNum | buildingLength | shield | price\n1 | 5 | 5 | {{max: 3}} | {prices}")
            .With("tables/ZhuanPanShow1_4_0.txt", "planetId | rand\n1 | {key: money, value: 100}, {key: fire, value: 100}")
            .With("tables/NoviceGuideConf1.txt", "stepId | actionId | param | extraParam\n" + rows.Replace("; ", "\n")).Faults();

        if (reason == "") Assert.Empty(faults);
        else Assert.Matches($@"NoviceGuideConf1\.txt\D{row + 1}\D.*{reason}", Assert.Single(faults));
    }
}
