namespace Tidewarden.Client;

/// <summary>Short lists whose items are made as they are needed, and kept. Long ones are a <see cref="VirtualList"/>.</summary>
internal static class ItemLists
{
    /// <summary>Switches on an item for each entry, and then lets it show the entry. Missing items are made, those left over switched off.</summary>
    public static void Fill<TItem, TEntry>(this List<TItem> items, IReadOnlyList<TEntry> entries, Func<TItem> make, Action<TItem, TEntry> show)
        where TItem : Component
    {
        while (items.Count < entries.Count) items.Add(make());
        for (int i = 0; i < items.Count; i++)
        {
            items[i].Node.SetActive(i < entries.Count);
            if (i < entries.Count) show(items[i], entries[i]);
        }
    }
}
