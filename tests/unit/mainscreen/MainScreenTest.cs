namespace Tidewarden.UnitTests;

/// <summary>Base of tests that sign in with a state of their own and then use what stands around the wheel.</summary>
public abstract class MainScreenTest : SignedInTest
{
    protected const string SpinButton = "WheelButton";

    /// <summary>Far more of the smallest coin prize than any test spins for.</summary>
    private const string OnlyCoins = "next-spin 3 3 3 3 3 3 3 3 3 3 3 3";

    protected static int Energy => Global.userData.Energy.ValueInt;

    protected override void SignIn(params string[] commands)
    {
        base.SignIn([.. commands, OnlyCoins]);
        Play.Until(() => FucUnlockMgr.Instance.IsConfigBack, () => "the unlocks are not known");
        Play.Events.Clear();
    }
}
