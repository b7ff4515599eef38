namespace Tidewarden.Server;

internal static class UidLists
{
    private const int Most = 500;

    /// <summary>The uids of a field that joins them by commas, each once. What is no number is left out.</summary>
    public static int[] Uids(this Form form, string name) =>
        [.. form.Text(name).Split(',').Select(text => int.TryParse(text, out int uid) ? uid : -1).Where(uid => uid >= 0).Distinct().Take(Most)];
}
