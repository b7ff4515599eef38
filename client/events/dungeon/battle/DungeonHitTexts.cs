namespace Tidewarden.Client;

/// <summary>The big words over a hit.</summary>
/// <param name="texts">Its children are the words for a perfect shot, a perfect one that counts four times, twice, four times, and a miss.</param>
internal sealed class DungeonHitTexts(Node texts)
{
    private const int Perfect = 0, PerfectFour = 1, Double = 2, Four = 3, Miss = 4;
    private const float Seconds = 1;

    private Routine? _running;

    public void Show(Component runner, int multiple, bool isPerfect, bool isMiss)
    {
        _running?.Stop();
        _running = runner.Run(Play(multiple, isPerfect, isMiss));
    }

    private IEnumerator Play(int multiple, bool isPerfect, bool isMiss)
    {
        foreach (Node text in texts.Children) text.SetActive(false);
        if (isMiss) texts.Children[Miss].SetActive(true);
        else
        {
            if (isPerfect) texts.Children[multiple == 4 ? PerfectFour : Perfect].SetActive(true);
            if (multiple > 1) texts.Children[multiple == 4 ? Four : Double].SetActive(true);
            string? sound = (multiple, isPerfect) switch
            {
                (4, true) => "FouthDamagePerfect.mp3",
                (4, false) => "FouthDamageNoPerfect.mp3",
                (2, true) => "DoubleDamagePerfect.mp3",
                (2, false) => "DoubleDamageNoPerfect.mp3",
                (_, true) => "AttackPerfect.mp3",
                _ => null,
            };
            if (sound is not null) AudioPlayer.Play(sound);
        }

        yield return Wait.Seconds(Seconds);
        foreach (Node text in texts.Children) text.SetActive(false);
    }
}
