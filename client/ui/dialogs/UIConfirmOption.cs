namespace Tidewarden.Client;

/// <summary>The common confirm dialog.</summary>
public sealed class UIConfirmOption : Component
{
    public static IEnumerator Show(string content, Action<bool>? confirmHandle, string title, bool showCloseBtn)
    {
        Debug.LogWithTag(nameof(UIConfirmOption), content);
        yield break;
    }
}
