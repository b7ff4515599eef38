using SQLitePCL;

namespace Tidewarden.Server;

/// <summary>Finds what a bad disk has done to the saved game, and mends it record by record as far as a copy or chance can replace them.</summary>
internal static class SaveCheck
{
    private const string Players = "SELECT uid FROM players WHERE NOT json_valid(record)";

    public static bool IsWhole(Database database) => HasWholePages(database)
        && database.Number("SELECT EXISTS (SELECT 1 FROM players WHERE NOT json_valid(record)) + EXISTS (SELECT 1 FROM shared WHERE NOT json_valid(record))") == 0;

    /// <returns>The made-up players whose record is lost, and has to be made anew.</returns>
    /// <exception cref="DatabaseException">More is damaged than can be replaced here.</exception>
    public static IReadOnlyList<int> Mend(Database database, SavedCopies copies)
    {
        if (!HasWholePages(database)) throw Damaged();
        database.Run("DELETE FROM deeds WHERE NOT json_valid(record)");
        List<int> lost = database.Rows(Players, row => (int)row.Number(0));
        List<long> lostShared = database.Rows("SELECT rowid FROM shared WHERE NOT json_valid(record)", row => row.Number(0));
        if (lost.Count + lostShared.Count == 0) return [];

        using Database? copy = copies.Open();
        foreach (long row in lostShared)
        {
            (string kind, string key) = database.First("SELECT kind, key FROM shared WHERE rowid = $1", found => (found.Text(0), found.Text(1)), row);
            byte[] record = copy?.Bytes("SELECT record FROM shared WHERE kind = $1 AND key = $2", kind, key) ?? throw Damaged();
            database.Run("UPDATE shared SET record = CAST($2 AS TEXT) WHERE rowid = $1", row, record);
        }

        List<int> toMake = [];
        foreach (int uid in lost)
        {
            byte[]? record = copy?.Bytes("SELECT record FROM players WHERE uid = $1", uid);
            if (record is null && database.Number("SELECT count(*) FROM accounts WHERE uid = $1", uid) > 0) throw Damaged();
            if (record is null) toMake.Add(uid);
            database.Run("UPDATE players SET record = CAST($2 AS TEXT) WHERE uid = $1", uid, record ?? Records.Write(new Player { Uid = uid, IsMadeUp = true }));
        }

        return toMake;
    }

    private static bool HasWholePages(Database database) => database.First("PRAGMA integrity_check(1)", static row => row.Text(0)) == "ok";

    private static DatabaseException Damaged() => new(raw.SQLITE_CORRUPT, "Records are damaged that no copy has.");
}
