using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>Base of tests that begin with the catalogue loaded.</summary>
public abstract class PayTest : SignedInTest
{
    protected static ProductMgr Products => ProductMgr.Instance;

    protected long Diamonds => long.Parse(Server("get diamond"));

    protected override void SignIn(params string[] commands)
    {
        base.SignIn(commands);
        Play.ExpectOnline().ExpectCatalogue();
    }
}
