using Tidewarden.Client;
using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>The frames of each help in the real window, beside those of a spin that pays coins.</summary>
public static class HelpBench
{
    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        Console.WriteLine("wanted: a help's median no higher than the wheel's");
        using var play = new PlaySession();
        play.Server.Control.Run("guides-seen all");
        play.SignIn().Seconds(3);
        foreach (string card in (string[])["spin", "money", "minishield", "repair"])
        {
            Console.WriteLine($"wheel: {WheelBench.Spin(play, "3")}");
            play.SpinHelp(card).PickCard(1);
            List<WheelBench.Frame> all = [];
            DrawUntil("cards", all, () => FriendHelpAction.Instance.CurrentStage == FriendHelpActionStage.prepareToFly);
            DrawUntil("flight", all, () => FriendSteps.IsHelpReady);
            play.SwipeHelp();
            DrawUntil("effect and return", all, () => !FriendHelpMgr.Instance.IsHelping);
            Console.WriteLine($"help ({card}): {WheelBench.Describe(all)}");
            play.ExpectWheelFree();
        }
    }

    private static void DrawUntil(string stage, List<WheelBench.Frame> all, Func<bool> isOver)
    {
        List<WheelBench.Frame> frames = [];
        do frames.Add(WheelBench.Draw());
        while (!isOver());
        Console.WriteLine($"  {stage}: {WheelBench.Describe(frames)}");
        all.AddRange(frames);
    }
}
