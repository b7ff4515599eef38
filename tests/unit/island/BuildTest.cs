using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>Base of tests that begin on the build page.</summary>
public abstract class BuildTest : SignedInTest
{
    protected override void SignIn(params string[] commands)
    {
        base.SignIn(commands);
        Play.ExpectOnline().ToBuildPage();
    }

    /// <summary>Also takes "buy 2", which needs no pointer, so that purchases can overtake each other.</summary>
    protected override void Do(string steps)
    {
        foreach (string step in steps.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            if (step.Split(' ') is ["buy", var number])
            {
                BuildMgr.Instance.UpgradeItem(int.Parse(number) - 1);
                Play.Frames(2);
            }
            else
            {
                base.Do(step);
            }
        }
    }

    protected void AllowFailedRequests() => Do("allow-error ] Retry: url=; allow-error ] Error: url=; allow-error ErrorCode");
}
