namespace Tidewarden.Client;

/// <summary>For buttons whose second click would take back or overtake what the first has done: there a double click is one.</summary>
internal static class SingleClick
{
    public static void OnSingleClick(this Button button, Action action)
    {
        button.Clicked += () =>
        {
            PointerDispatch.NoteReplaced(button.Node);
            action();
        };
    }
}
