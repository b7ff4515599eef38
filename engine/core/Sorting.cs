namespace Tidewarden.Engine;

internal static class Sorting
{
    /// <summary>For lists that are short or nearly sorted. Equal items keep their order, and nothing is allocated.</summary>
    public static void SortStably<T>(this List<T> items, Comparison<T> compare)
    {
        for (int i = 1; i < items.Count; i++)
        {
            T item = items[i];
            int at = i;
            for (; at > 0 && compare(items[at - 1], item) > 0; at--) items[at] = items[at - 1];
            if (at != i) items[at] = item;
        }
    }
}
