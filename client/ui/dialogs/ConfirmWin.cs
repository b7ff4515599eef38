namespace Tidewarden.Client;

/// <summary>What the confirm dialogs share: the small frame, and one answer for each dialog.</summary>
public abstract class ConfirmWin : UIWin
{
    [Bound] protected UISmallWin _smallWin = null!;

    private protected Action<bool>? Handler { get; set; }

    private protected static string OrUsual(string? text, string usualKey) => string.IsNullOrEmpty(text) ? Language.GetText(usualKey) : text;

    private protected void Answers(Button button, bool isConfirm) => button.Clicked += () => Answer(isConfirm);

    /// <summary>The dialog closes even when the handler throws; else the player would be stuck behind it.</summary>
    private protected void Answer(bool isConfirm)
    {
        if (!IsOpened) return;
        Log.Guard(() => Handler?.Invoke(isConfirm));
        Close();
    }
}
