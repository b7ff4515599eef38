namespace Tidewarden.Client;

/// <summary>All orders are done: the market cheers, and nothing can be touched meanwhile.</summary>
public sealed class IndentMissionEffect : UIWin
{
    private const float ShownSeconds = 3;

    protected override void OnOpen(object? openParams)
    {
        AudioPlayer.Play("PuzzleFinish.mp3");
        GameStateUtils.DisableInputUntil(AutoClose());
    }

    private IEnumerator AutoClose() => Utils.DelayInvoke(() => this.Alive()?.Close(), ShownSeconds);
}
