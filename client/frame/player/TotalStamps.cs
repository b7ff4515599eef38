namespace Tidewarden.Client;

/// <summary>
/// Which of the server's totals is the newest. Replies, pushes and rewards carry the server's time, and overtake each other on their
/// ways. A stamp of 0 is none: such a total is taken as it comes.
/// </summary>
public sealed class TotalStamps
{
    private readonly Dictionary<string, double> _learned = [];
    private readonly Dictionary<string, double> _written = [];

    /// <summary>Of all totals that the client has heard of.</summary>
    public double Newest { get; private set; }

    /// <summary>For a gain of which no message tells: later than every total so far, and earlier than any that is still to come.</summary>
    public double Now => Math.BitIncrement(Newest);

    /// <summary>Keys that the client counts by itself for now, as in the tutorial. The server's totals of these are passed over.</summary>
    public string[] KeptOnDevice { get; set; } = [];

    /// <summary>The stamp of a node of a reply or a push: its own, or the nearest above it.</summary>
    public static double Of(JsonNode? node)
    {
        while (node is not null && !node.HasKey(HTTPCallbackDecoder.TsKey)) node = node.Parent;
        return node.GetDouble(HTTPCallbackDecoder.TsKey);
    }

    /// <summary>Notes a total of the key. False when a newer one is known: this one is then to be passed over.</summary>
    public bool Learn(string key, double stamp)
    {
        if (stamp == 0) return true;
        if (stamp < _learned.GetValueOrDefault(key) || KeptOnDevice.Contains(key)) return false;
        _learned[key] = stamp;
        Newest = Math.Max(Newest, stamp);
        return true;
    }

    /// <summary>The stamp of the total that the property's real value goes back to.</summary>
    internal double WrittenOf(string key) => _written.GetValueOrDefault(key);

    internal void NoteWritten(string key, double stamp) => _written[key] = Math.Max(stamp, WrittenOf(key));

    /// <summary>A reply that is older than what was known before it was asked for: the server's clock was set back.</summary>
    internal void CheckReply(JsonNode? reply, double newestWhenAsked)
    {
        if (Of(reply) is not (> 0 and var stamp) || stamp >= newestWhenAsked) return;
        _learned.Clear();
        _written.Clear();
        Newest = 0;
    }
}
