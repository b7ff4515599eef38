namespace Tidewarden.Client;

/// <summary>The banner that slides down from the top of the screen.</summary>
public sealed class TopTip : Component
{
    /// <summary>A routine, run with the first global assets.</summary>
    public static IEnumerator Initialize()
    {
        yield break;
    }

    public static void Show(string message, float staytime = 2, Action? clickCallBack = null) => Debug.LogWithTag(nameof(TopTip), message);
}
