using Microsoft.Data.Sqlite;

namespace Tidewarden.Server;

/// <summary>The SQLite file. Statements name their values $1, $2 ... and are prepared once.</summary>
internal sealed class Database : IDisposable
{
    public const string FileName = "game.db";

    private const int Busy = 5;

    private readonly SqliteConnection _connection;
    private readonly Dictionary<string, SqliteCommand> _prepared = [];

    /// <param name="folder">Null keeps the database in memory.</param>
    /// <param name="steps">See <see cref="Schema.Steps"/>.</param>
    public Database(string? folder, IReadOnlyList<string> steps)
    {
        string file = folder == null ? ":memory:" : Path.Combine(folder, FileName);
        _connection =
            new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false, DefaultTimeout = 1 }.ToString());
        try
        {
            if (folder != null) CreatePrivately(folder, file);
            _connection.Open();

            // The lock keeps a second server out. A commit is handed to the system at once, which a kill cannot undo;
            // a power cut may cost the last commits, but never half of one.
            Run("PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");
            Upgrade(steps);
        }
        catch (Exception failure)
        {
            Dispose();
            if (failure is not (SqliteException or IOException or UnauthorizedAccessException)) throw;
            throw new ServerStartException(
                failure is SqliteException { SqliteErrorCode: Busy }
                    ? $"Another server is using {folder}."
                    : $"Cannot open {file}: {failure.Message}",
                failure);
        }
    }

    /// <summary>Whether the open transaction has written a row.</summary>
    public bool HasChanges { get; private set; }

    public void Begin()
    {
        Run("BEGIN IMMEDIATE");
        HasChanges = false;
    }

    public void Commit() => Run("COMMIT");

    public void Rollback()
    {
        // After some failures, such as a full disk, SQLite has rolled back by itself.
        if (SQLitePCL.raw.sqlite3_get_autocommit(_connection.Handle) == 0) Run("ROLLBACK");
    }

    public void Run(string sql, params ReadOnlySpan<object> values) => HasChanges |= Prepare(sql, values).ExecuteNonQuery() > 0;

    /// <summary>The first column of the first row (a long, a string or bytes), or the default when there is none.</summary>
    public T? Value<T>(string sql, params ReadOnlySpan<object> values) => Prepare(sql, values).ExecuteScalar() is T value ? value : default;

    public List<T> Rows<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object> values)
    {
        using SqliteDataReader reader = Prepare(sql, values).ExecuteReader();
        var rows = new List<T>();
        while (reader.Read()) rows.Add(read(reader));
        return rows;
    }

    public void Dispose()
    {
        foreach (SqliteCommand command in _prepared.Values) command.Dispose();
        _connection.Dispose();
    }

    // The file holds the sessions' cipher keys, so it is for its owner alone.
    private static void CreatePrivately(string folder, string file)
    {
        Directory.CreateDirectory(folder);
        if (OperatingSystem.IsWindows() || File.Exists(file)) return;
        var ownerOnly = new FileStreamOptions
        {
            Mode = FileMode.OpenOrCreate,
            Access = FileAccess.Write,
            UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite,
        };
        File.Open(file, ownerOnly).Dispose();
    }

    private void Upgrade(IReadOnlyList<string> steps)
    {
        Begin();
        int version = (int)Value<long>("PRAGMA user_version");
        if (version > steps.Count) throw new ServerStartException("The data folder was written by a newer version of the game.");
        foreach (string step in steps.Skip(version)) Run(step);
        if (version < steps.Count) Run($"PRAGMA user_version = {steps.Count}");
        Commit();
    }

    private SqliteCommand Prepare(string sql, ReadOnlySpan<object> values)
    {
        if (!_prepared.TryGetValue(sql, out SqliteCommand? command))
        {
            _prepared[sql] = command = new SqliteCommand(sql, _connection);
            for (int i = 1; i <= values.Length; i++) command.Parameters.Add(new SqliteParameter { ParameterName = $"${i}" });
        }

        for (int i = 0; i < values.Length; i++) command.Parameters[i].Value = values[i];
        return command;
    }
}
