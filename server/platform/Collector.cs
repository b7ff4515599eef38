using System.Buffers.Text;
using System.Text;

namespace Tidewarden.Server;

/// <summary>
/// Stands in for the data centre and for the analytics and attribution services. Anybody may post to it, so it keeps only the newest
/// lines, and only so much of each.
/// </summary>
internal sealed class Collector : Feature, IWebFeature
{
    public const int MostLines = 5000, LongestLine = 1000;

    private const int DeviceIdField = 8;
    private const string WrittenField = "context";

    public string WebRoot => CollectorPaths.Root;

    public bool IsPostedTo => true;

    public WebPage? Answer(WebCall call)
    {
        if (call.Path is CollectorPaths.Report or CollectorPaths.PreReport or CollectorPaths.TestReport)
        {
            string encoded = call.Fields.Text(CollectorPaths.LineField);
            if (encoded != "" && Base64.IsValid(encoded))
                Keep("line", WithoutDeviceId(Encoding.UTF8.GetString(Convert.FromBase64String(encoded))));
        }
        else if (call.Path == CollectorPaths.Events)
        {
            foreach ((string service, string line) in call.Fields.Take(CollectorPaths.MostEventsInAPost))
            {
                if (service is CollectorPaths.Analytics or CollectorPaths.Attribution) Keep(service, line);
            }
        }
        else
        {
            return null;
        }

        return new WebPage("ok", "text/plain");
    }

    /// <summary>What a signed-in client tells of itself. The session's own fields are left out, and what the player has written to others.</summary>
    [Path("report/client/")]
    public Reply Take(Player player, Form form)
    {
        IEnumerable<string> fields = form.Where(field => !field.Key.StartsWith('_') && field.Key != WrittenField).Select(field => $"{field.Key}={field.Value}");
        Keep("client", string.Join(' ', fields.Prepend($"{player.Uid}")));
        return Ok();
    }

    [Command("reports", "the newest report lines and events, or those that contain a text (reports 20 t_user_action)")]
    public string Show(int count = 20, string text = "")
    {
        const string newestFirst = "SELECT kind || ' ' || line AS whole FROM reports WHERE instr(whole, $1) > 0 ORDER BY serial DESC LIMIT $2";
        List<string> lines = Game.Database.Rows(newestFirst, row => row.Text(0), text, count);
        return string.Join('\n', lines.AsEnumerable().Reverse());
    }

    // Whoever has a device's id can sign in as its guest. A digest still tells the devices apart.
    private static string WithoutDeviceId(string line)
    {
        string[] fields = line.Split('|');
        if (fields.Length > DeviceIdField)
            fields[DeviceIdField] = Convert.ToHexStringLower(Sessions.Digest(fields[DeviceIdField]), 0, 6);
        return string.Join('|', fields);
    }

    private void Keep(string kind, string line)
    {
        // The lines are shown in a terminal, a line each.
        string shown = string.Concat(line.Take(LongestLine).Select(letter => char.IsControl(letter) ? ' ' : letter));
        Game.Database.Run("INSERT INTO reports VALUES (NULL, $1, $2)", kind, shown);
        Game.Database.Run("DELETE FROM reports WHERE serial <= (SELECT max(serial) FROM reports) - $1", MostLines);
    }
}
