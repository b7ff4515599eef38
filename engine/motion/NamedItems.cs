namespace Tidewarden.Engine;

internal static class NamedItems
{
    /// <summary>The index of the item with that name, or -1. Asked in every frame, so give it a static function: then nothing is allocated.</summary>
    public static int IndexOfName<T>(this List<T> items, Func<T, string> nameOf, string name)
    {
        for (int i = 0; i < items.Count; i++)
            if (nameOf(items[i]) == name) return i;
        return -1;
    }
}
