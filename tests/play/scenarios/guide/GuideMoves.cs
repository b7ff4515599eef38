using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class GuideMoves : RandomMoves
{
    /// <summary>One at a time, the tutorial would outlast the player's patience.</summary>
    private const int PressesInARow = 15;

    public override IEnumerable<(int Weight, Action Move)> Moves => [(4, InGame(() => Obey(Chance.Range(1, 60))))];

    /// <summary>One that has let the player go may still be in the middle of a sentence.</summary>
    private static bool IsLed => RandomPlayer.IsPlaying
        && (GuideMgr.Instance.IsGuideing || Global.userData.IsOnNoviceGuide || NodeSearch.Find(GuideSteps.Dialog + "/Next/Arrow") is not null);

    public override void Prepare()
    {
        if (Chance.Value < 0.25f) Do($"server tutorial on {Chance.Pick([1, 1, 2])}");
    }

    public override string Unrest() => IsLed ? $"the guide {UIGuide.CurrentGuide} runs, at tutorial step {Global.userData.Guide}" : "";

    /// <summary>A window that the guide does not know of is left by the usual presses.</summary>
    public override bool Leave()
    {
        Obey(PressesInARow);
        return IsLed && GameStateMgr.Instance.UnderPopupEnabled && GuideSteps.Asked() is not null;
    }

    private void Obey(int presses)
    {
        for (; presses > 0 && IsLed; presses--)
        {
            if (GuideSteps.Asked() is { } place) Do($"click-at {place.X:0} {place.Y:0}");
            Do("frames 20");
        }
    }
}
