namespace Tidewarden.Client;

/// <summary>Lists whose rows the player answers one after the other, such as people who ask to be a friend, or swaps.</summary>
internal static class AnswerList
{
    /// <summary>
    /// Shows how things stand now. Each row keeps its place, also once it is answered, until the list is opened anew: nothing moves under a hand
    /// that goes from one to the next. Who is new stands below the last one who waits.
    /// </summary>
    /// <param name="onGone">Gets who has waited, and does so no more.</param>
    public static void ShowInPlace<T>(
        this VirtualList list, List<T> rows, IReadOnlyCollection<T> now, Func<T, int> idOf, Predicate<T> waits, Action<T> onGone)
        where T : class
    {
        if (now.Any(one => idOf(one) == 0)) rows.Clear(); // a server that is older than the game numbers no messages
        for (int i = 0; i < rows.Count; i++)
        {
            if (now.FirstOrDefault(one => idOf(one) == idOf(rows[i])) is { } known) rows[i] = known;
            else if (waits(rows[i])) onGone(rows[i]);
        }

        rows.InsertRange(rows.FindLastIndex(waits) + 1, [.. now.Where(one => !rows.Exists(row => idOf(row) == idOf(one)))]);
        if (list.ItemCount != rows.Count) list.Rebuild(rows.Count);
        else foreach (VirtualListItem item in list.Items) list.OnRequestItem?.Invoke(item);
    }
}
