namespace Tidewarden.Client;

/// <summary>
/// What opens by itself as a visit begins, and only tells something: a notice, letters, an event, an offer. One thing greets the player. What
/// tells of the game still comes after it, each with room to play before it. An offer does not: it is only marked with a red dot.
/// </summary>
public static class StartNews
{
    private const char Divider = '|';

    /// <summary>Something has opened by itself in this visit.</summary>
    internal static bool IsGreeted { get; private set; }

    /// <summary>At the game's start, and when the player comes back to one that was left open.</summary>
    public static void BeginVisit()
    {
        IsGreeted = false;
        Breather.Begin();
    }

    public static void Queue(Func<IEnumerator> show, Func<bool>? condition = null, bool mustCome = false) =>
        Task(null, null, show, condition, mustCome).Invoke();

    /// <inheritdoc cref="Task"/>
    public static void Queue(
        string topic, Func<IEnumerable<string>> saying, Func<IEnumerator> show, Func<bool>? condition = null, bool mustCome = false) =>
        Task(topic, saying, show, condition, mustCome).Invoke();

    /// <param name="topic">The name under which the game remembers what it has told. Without one, the caller checks that the news is new.</param>
    /// <param name="saying">Names each thing that the window would tell. It stays closed if it has opened by itself for all of them.</param>
    /// <param name="show">Ends when the window has closed, or at least has opened.</param>
    /// <param name="mustCome">
    /// Also after something else that has greeted the player, but then only once there was room to play, and after the finger to a new function.
    /// </param>
    public static GameTask Task(
        string? topic, Func<IEnumerable<string>>? saying, Func<IEnumerator> show, Func<bool>? condition, bool mustCome = false) =>
        new(
            () => Tell(topic, saying, show, mustCome),
            TaskPriority.StartNews,
            () => (condition?.Invoke() ?? true) && (!mustCome || !IsGreeted || (Breather.IsOver && !FucUnlockMgr.Instance.IsFingerDue)));

    /// <summary>The player knows these things of a topic now, and the game does not tell them by itself any more.</summary>
    public static void NoteTold(string topic, IEnumerable<string> told) =>
        UserPrefs.SetString(PrefsKeys.StartNews + topic, string.Join(Divider, told));

    /// <summary>A routine: does the work, and notes whether a window came of it.</summary>
    /// <param name="onOpened">Called as the window opens: whoever ends the program then has seen it.</param>
    internal static IEnumerator Watch(IEnumerator? work, Action? onOpened = null)
    {
        PopupMgr popups = PopupMgr.Instance;
        bool hasOpened = false;
        popups.OnPopupActive += Note;
        try
        {
            yield return work;
        }
        finally
        {
            popups.OnPopupActive -= Note;
            if (hasOpened) Breather.Begin();
        }

        void Note(bool isActive)
        {
            if (!isActive) return;
            IsGreeted = hasOpened = true;
            onOpened?.Invoke();
        }
    }

    private static IEnumerator Tell(string? topic, Func<IEnumerable<string>>? saying, Func<IEnumerator> show, bool mustCome)
    {
        if (IsGreeted && !mustCome) yield break;
        string[] told = [.. saying?.Invoke() ?? []];
        if (topic is not null && told.All(UserPrefs.GetString(PrefsKeys.StartNews + topic).Split(Divider).Contains)) yield break;
        yield return Watch(show(), () =>
        {
            if (topic is not null) NoteTold(topic, told);
        });
    }
}
