using Quorvel;
using Wrenfield.Quorvel.Proto;

namespace Tidewarden.Server;

internal sealed record PlatformDevice(long Number, long LastSeq);

/// <summary>A record, with the device and the upload that it came from.</summary>
internal sealed record KeptRecord(long Device, long Seq, StoredRecord Record);

/// <summary>The platform service's devices and the newest of their records. A session outlives a restart: clients log in only once.</summary>
internal sealed class PlatformStore : Feature
{
    public const int MostDevices = 1000;
    public const int MostRecords = 20_000;
    public const int LongestRecord = 2048;

    private Database Database => Game.Database;

    /// <summary>Returns the new device's id. Anybody may ask for one, so those who never logged in are the first to make room.</summary>
    public string AddDevice()
    {
        Database.Run("""
            DELETE FROM platform_devices WHERE number IN
                (SELECT number FROM platform_devices ORDER BY logged_in DESC, number DESC LIMIT -1 OFFSET $1)
            """, MostDevices - 1);
        string id = Sessions.NewKey();
        Database.Run("INSERT INTO platform_devices (id) VALUES ($1)", Sessions.Digest(id));
        return id;
    }

    public PlatformDevice? Find(string id) => FindWhere("id = $1", Sessions.Digest(id));

    public PlatformDevice? Find(string id, string session) => FindWhere("id = $1 AND session = $2", Sessions.Digest(id), Sessions.Digest(session));

    /// <summary>Ends the device's earlier session.</summary>
    public string BeginSession(PlatformDevice device)
    {
        string session = Sessions.NewKey();
        Database.Run("UPDATE platform_devices SET session = $2, logged_in = $3 WHERE number = $1",
            device.Number, Sessions.Digest(session), Clock.Now);
        return session;
    }

    public void Keep(PlatformDevice device, long seq, List<StoredRecord> records)
    {
        Database.Run("UPDATE platform_devices SET last_seq = $2 WHERE number = $1", device.Number, seq);
        foreach (StoredRecord record in records)
            Database.Run("INSERT INTO platform_records VALUES (NULL, $1, $2, $3, $4)", device.Number, seq, (int)record.Type, record.Body.ToArray());
        Database.Run("DELETE FROM platform_records WHERE serial <= (SELECT max(serial) FROM platform_records) - $1", MostRecords);
    }

    /// <summary>In the order in which they came.</summary>
    public List<KeptRecord> Records() => Database.Rows("SELECT device, seq, type, body FROM platform_records ORDER BY serial",
        row => new KeptRecord(row.Number(0), row.Number(1), new StoredRecord((RecordType)row.Number(2), row.Bytes(3))));

    [Command("netstat", "the newest records that the platform service has been sent")]
    public string Show(int count = 20) => string.Join('\n', Records().TakeLast(count)
        .Select(kept => $"device {kept.Device} upload {kept.Seq} {kept.Record.Type} {kept.Record.Parse()}"));

    private PlatformDevice? FindWhere(string condition, params ReadOnlySpan<object> values) => Database.First(
        $"SELECT number, last_seq FROM platform_devices WHERE {condition}", row => new PlatformDevice(row.Number(0), row.Number(1)), values);
}
