using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>Base of tests that sign in with a state of their own and then use what stands around the wheel.</summary>
public abstract class MainScreenTest : IDisposable
{
    protected const string SpinButton = "WheelButton";

    /// <summary>Far more of the smallest coin prize than any test spins for.</summary>
    private const string OnlyCoins = "next-spin 3 3 3 3 3 3 3 3 3 3 3 3";

    protected PlaySession Play { get; } = new();

    protected static int Energy => Global.userData.Energy.ValueInt;

    public void Dispose() => Play.Dispose();

    protected static T? Find<T>(string path) where T : class => NodeSearch.Find(path)?.Get<T>();

    protected static string? TextAt(string path) => Find<Text>(path)?.Value;

    protected void SignIn(params string[] commands)
    {
        foreach (string command in commands) Server(command);
        Server(OnlyCoins);
        Play.SignIn().ExpectView("Wheel").ExpectWheelFree().Until(() => FucUnlockMgr.Instance.IsConfigBack, () => "the unlocks are not known");
        Play.Events.Clear();
    }

    protected string Server(string command) => Play.Server.Control.Run(command);

    protected int Raised(string name) => Play.Events.Count(raised => raised == name);
}
