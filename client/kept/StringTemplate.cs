using System.Globalization;

namespace Tidewarden.Client;

public static class StringTemplate
{
    /// <summary>Replaces each "{key}" by the table's value; a placeholder that the table lacks stays.</summary>
    public static string Parse(string template, IDictionary table)
    {
        foreach (DictionaryEntry entry in table)
            template = template.Replace($"{{{entry.Key}}}", Convert.ToString(entry.Value, CultureInfo.InvariantCulture));
        return template;
    }
}
