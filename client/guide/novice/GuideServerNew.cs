namespace Tidewarden.Client;

/// <summary>Answers the tutorial's requests on the device.</summary>
public sealed class GuideServerNew : PlainSingleton<GuideServerNew>
{
    public static IEnumerator SkipGuide()
    {
        yield break;
    }
}
