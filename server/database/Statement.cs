using SQLitePCL;
using static SQLitePCL.raw;

namespace Tidewarden.Server;

/// <summary>
/// A prepared statement, and the row that it stands on. It calls SQLite directly: the general data classes make readers and
/// binders anew for every statement, and a request runs several.
/// </summary>
internal sealed class Statement : IDisposable
{
    private readonly sqlite3 _connection;
    private readonly sqlite3_stmt _handle;

    // SQLite numbers the names in the order in which they first appear.
    private readonly int[] _places;

    public Statement(sqlite3 connection, string sql)
    {
        _connection = connection;
        DatabaseException.Check(connection, sqlite3_prepare_v2(connection, sql, out _handle, out string rest));
        if (!string.IsNullOrWhiteSpace(rest)) throw new ArgumentException($"One statement at a time: {sql}");
        _places = new int[sqlite3_bind_parameter_count(_handle)];
        for (int i = 0; i < _places.Length; i++) _places[i] = sqlite3_bind_parameter_index(_handle, $"${i + 1}");
    }

    public void Bind(ReadOnlySpan<object> values)
    {
        ArgumentOutOfRangeException.ThrowIfNotEqual(values.Length, _places.Length);
        for (int i = 0; i < values.Length; i++)
        {
            DatabaseException.Check(_connection, values[i] switch
            {
                int number => sqlite3_bind_int(_handle, _places[i], number),
                long number => sqlite3_bind_int64(_handle, _places[i], number),
                string text => sqlite3_bind_text(_handle, _places[i], text),
                byte[] bytes => sqlite3_bind_blob(_handle, _places[i], bytes),
                _ => throw new ArgumentException($"${i + 1} is neither a whole number, a text nor bytes."),
            });
        }
    }

    /// <summary>Moves to the next row; false after the last.</summary>
    public bool Step()
    {
        int code = sqlite3_step(_handle);
        if (code is not (SQLITE_ROW or SQLITE_DONE)) DatabaseException.Check(_connection, code);
        return code == SQLITE_ROW;
    }

    public void Reset() => sqlite3_reset(_handle);

    /// <summary>0 for NULL.</summary>
    public long Number(int column) => sqlite3_column_int64(_handle, column);

    public string Text(int column) => sqlite3_column_text(_handle, column).utf8_to_string();

    /// <summary>A blob, or a text in UTF-8.</summary>
    public byte[] Bytes(int column) => sqlite3_column_blob(_handle, column).ToArray();

    public void Dispose() => _handle.Dispose();
}

internal sealed class DatabaseException(int code, string message) : Exception(message)
{
    // The rest of a code says where in SQLite it came up.
    private const int PrimaryCode = 0xFF;

    // What a read met: a checksum that is wrong, and a disk or a file system that gives nothing.
    private const int DataError = SQLITE_IOERR | 32 << 8, CorruptFileSystem = SQLITE_IOERR | 33 << 8;

    public StartFault Fault => (code & PrimaryCode) switch
    {
        // Only a failed read means damage: a saved game that cannot be written is still whole.
        SQLITE_IOERR when code is SQLITE_IOERR_READ or SQLITE_IOERR_SHORT_READ or DataError or CorruptFileSystem => StartFault.SaveDamaged,
        SQLITE_BUSY => StartFault.FolderTaken,
        SQLITE_FULL => StartFault.DiskFull,
        SQLITE_PERM or SQLITE_READONLY or SQLITE_CANTOPEN => StartFault.FolderRefused,
        SQLITE_CORRUPT or SQLITE_NOTADB => StartFault.SaveDamaged,
        _ => StartFault.Other,
    };

    public static void Check(sqlite3 connection, int code)
    {
        if (code == SQLITE_OK) return;
        int whole = sqlite3_extended_errcode(connection);
        throw new DatabaseException((whole & PrimaryCode) == (code & PrimaryCode) ? whole : code, sqlite3_errmsg(connection).utf8_to_string());
    }
}
