using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class GuideMoves : RandomMoves
{
    public override IEnumerable<(int Weight, Action Move)> Moves => [(4, InGame(GoOn))];

    public override void Prepare()
    {
        if (Chance.Value < 0.25f) Do($"server tutorial on {Chance.Pick([1, 1, 2])}");
    }

    public override string Unrest() => GuideMgr.Instance.IsGuideing ? $"the guide {UIGuide.CurrentGuide} runs" : "";

    public override bool Leave()
    {
        if (!Global.userData.IsOnNoviceGuide) return Obey();

        // A step at a time would take more presses than the player has patience for.
        Do("server mend");
        Do("obey-tutorial");
        return true;
    }

    private void GoOn()
    {
        if (Global.userData.IsOnNoviceGuide) Do($"obey-tutorial {Global.userData.Guide + Chance.Range(1, 5)}");
        else Obey();
    }

    private bool Obey()
    {
        if (!GuideMgr.Instance.IsGuideing || GuideSteps.Asked() is not { } place) return false;
        Do($"click-at {place.X:0} {place.Y:0}");
        return true;
    }
}
