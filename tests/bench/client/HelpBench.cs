using Tidewarden.Client;
using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>The frames of each help in the real window, beside those of a spin that pays coins.</summary>
public static class HelpBench
{
    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        Console.WriteLine("wanted: medians no higher than the wheel's");
        using var play = new PlaySession();
        play.Server.Control.Run("guides-seen all");
        play.SignIn().Seconds(3);
        foreach (string card in (string[])["spin", "money", "minishield", "repair"])
        {
            Console.WriteLine($"wheel: {WheelBench.Spin(play, "3")}");
            play.SpinHelp(card).PickCard(1);
            Console.WriteLine($"{card}, cards and flight: {DrawUntil(() => FriendSteps.IsHelpReady)}");
            play.SwipeHelp();
            Console.WriteLine($"{card}, effect and return: {DrawUntil(() => !FriendHelpMgr.Instance.IsHelping)}");
            play.ExpectWheelFree();
        }
    }

    private static string DrawUntil(Func<bool> isOver)
    {
        List<WheelBench.Frame> frames = [];
        do frames.Add(WheelBench.Draw());
        while (!isOver());
        return WheelBench.Describe(frames);
    }
}
