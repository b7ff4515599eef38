using Tidewarden.Client;
using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>The list of pets with four of them alive in it.</summary>
public static class PetBench
{
    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        FrameBench.Measure("the list of pets", play =>
        {
            foreach (string command in (string[])["unlock pet", "pet all"]) play.Server.Control.Run(command);
            play.SignIn().Seconds(5).ClickPet().ExpectWindow(WinID.UIPet).Seconds(5);
        });
    }
}
