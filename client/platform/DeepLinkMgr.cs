namespace Tidewarden.Client;

/// <summary>Carries out the links that open the game. None reaches a desktop window.</summary>
public sealed class DeepLinkMgr : PlainSingleton<DeepLinkMgr>
{
    public void Init()
    {
    }

    public IEnumerator CheckDeepLink()
    {
        yield break;
    }
}
