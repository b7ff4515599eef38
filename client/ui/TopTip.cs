namespace Tidewarden.Client;

/// <summary>The banner that slides down from the top of the screen.</summary>
public sealed class TopTip : Component
{
    public static void Show(string message, float staytime = 2, Action? clickCallBack = null) => Debug.LogWithTag(nameof(TopTip), message);
}
