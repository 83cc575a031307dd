using System.Data.Common;

namespace Backend;

/// <summary>
/// The tables, on SQLite or PostgreSQL. The same SQL runs on both. All work is done on the thread pool: SQLite's driver is synchronous,
/// and a game's main thread must not wait for it.
/// </summary>
public sealed class Database
{
    private static readonly FormattableString[] _tables =
    [
        $"CREATE TABLE IF NOT EXISTS player (id text PRIMARY KEY, name text UNIQUE, password text, device text UNIQUE, display_name text NOT NULL, created bigint NOT NULL, signed_in bigint NOT NULL, hidden bigint NOT NULL)",
        $"CREATE TABLE IF NOT EXISTS session (token text PRIMARY KEY, player text NOT NULL, used bigint NOT NULL)",
        $"CREATE INDEX IF NOT EXISTS session_player ON session (player)",
        $"CREATE TABLE IF NOT EXISTS attempt (id text PRIMARY KEY, name text NOT NULL, address text NOT NULL, time bigint NOT NULL)",
        $"CREATE INDEX IF NOT EXISTS attempt_name ON attempt (name)",
        $"CREATE TABLE IF NOT EXISTS document (owner text, name text, version bigint NOT NULL, json text NOT NULL, PRIMARY KEY (owner, name))",
        $"CREATE TABLE IF NOT EXISTS file (folder text, name text, size bigint NOT NULL, metadata text NOT NULL, bytes bytea NOT NULL, PRIMARY KEY (folder, name))",
    ];

    private readonly DbDataSource _source;
    private readonly SemaphoreSlim? _writer;

    private Database(DbDataSource source, bool isSqlite)
    {
        _source = source;
        _writer = isSqlite ? new SemaphoreSlim(1) : null;
    }

    public bool IsSqlite => _writer != null;

    /// <summary>Creates the tables if they are missing.</summary>
    public static Task<Database> Open(DbDataSource source) => Task.Run(async () =>
    {
        bool isSqlite;
        await using (var connection = source.CreateConnection()) isSqlite = connection.GetType().Name.StartsWith("Sqlite");

        var database = new Database(source, isSqlite);
        // Readers then don't wait for the writer. The file remembers it.
        if (isSqlite) await database.Read(query => query.Execute($"PRAGMA journal_mode = WAL"));
        await database.Write(async query =>
        {
            // "IF NOT EXISTS" fails in PostgreSQL when two servers create a table at once.
            if (!isSqlite) await query.Execute($"SELECT pg_advisory_xact_lock(1)");
            foreach (var table in _tables) await query.Execute(table);
            return true;
        });
        return database;
    });

    /// <summary>Runs statements that only read, or a single one that writes.</summary>
    internal Task<T> Read<T>(Func<Query, Task<T>> work) => Task.Run(async () =>
    {
        await using var connection = await _source.OpenConnectionAsync();
        return await work(new Query(connection, null));
    });

    /// <summary>Runs statements as one transaction.</summary>
    internal Task<T> Write<T>(Func<Query, Task<T>> work) => Task.Run(async () =>
    {
        // SQLite has one writer at a time, and whoever finds it busy would only poll.
        if (_writer != null) await _writer.WaitAsync();
        try
        {
            await using var connection = await _source.OpenConnectionAsync();
            await using var transaction = await connection.BeginTransactionAsync();
            var result = await work(new Query(connection, transaction));
            await transaction.CommitAsync();
            return result;
        }
        finally
        {
            _writer?.Release();
        }
    });

    internal Task<bool> CopyFrom(Database other) => Write(target => other.Read(async source =>
    {
        await foreach (var row in source.Rows($"SELECT id, name, password, device, display_name, created, signed_in, hidden FROM player"))
            await target.Execute($"INSERT INTO player (id, name, password, device, display_name, created, signed_in, hidden) VALUES ({row[0]}, {row[1]}, {row[2]}, {row[3]}, {row[4]}, {row[5]}, {row[6]}, {row[7]}) ON CONFLICT DO NOTHING");
        await foreach (var row in source.Rows($"SELECT token, player, used FROM session"))
            await target.Execute($"INSERT INTO session (token, player, used) VALUES ({row[0]}, {row[1]}, {row[2]}) ON CONFLICT DO NOTHING");
        await foreach (var row in source.Rows($"SELECT owner, name, version, json FROM document"))
            await target.Execute($"INSERT INTO document (owner, name, version, json) VALUES ({row[0]}, {row[1]}, {row[2]}, {row[3]}) ON CONFLICT DO NOTHING");
        await foreach (var row in source.Rows($"SELECT folder, name, size, metadata, bytes FROM file"))
            await target.Execute($"INSERT INTO file (folder, name, size, metadata, bytes) VALUES ({row[0]}, {row[1]}, {row[2]}, {row[3]}, {row[4]}) ON CONFLICT DO NOTHING");
        return true;
    }));
}

/// <summary>Runs interpolated SQL. Each value becomes a parameter, so none can change what the statement does.</summary>
internal sealed class Query(DbConnection connection, DbTransaction? transaction)
{
    public async Task<int> Execute(FormattableString sql)
    {
        await using var command = Command(sql);
        return await command.ExecuteNonQueryAsync();
    }

    public async Task<List<T>> All<T>(FormattableString sql, Func<DbDataReader, T> read)
    {
        await using var command = Command(sql);
        await using var reader = await command.ExecuteReaderAsync();
        var rows = new List<T>();
        while (await reader.ReadAsync()) rows.Add(read(reader));
        return rows;
    }

    /// <summary>Returns one row after the other, without holding them all in memory.</summary>
    public async IAsyncEnumerable<object[]> Rows(FormattableString sql)
    {
        await using var command = Command(sql);
        await using var reader = await command.ExecuteReaderAsync();
        while (await reader.ReadAsync())
        {
            var row = new object[reader.FieldCount];
            reader.GetValues(row);
            yield return row;
        }
    }

    /// <summary>Returns the default if there is no row.</summary>
    public async Task<T?> First<T>(FormattableString sql, Func<DbDataReader, T> read)
    {
        await using var command = Command(sql);
        await using var reader = await command.ExecuteReaderAsync();
        return await reader.ReadAsync() ? read(reader) : default;
    }

    private DbCommand Command(FormattableString sql)
    {
        var command = connection.CreateCommand();
        command.Transaction = transaction;
        var names = new object[sql.ArgumentCount];
        for (var i = 0; i < names.Length; i++)
        {
            // PostgreSQL cannot store it, and no honest caller sends it.
            if (sql.GetArgument(i) is string text && text.Contains('\0')) throw new BackendException(Refusal.Malformed, "A text holds a null character.");
            var parameter = command.CreateParameter();
            parameter.ParameterName = $"p{i}";
            parameter.Value = sql.GetArgument(i) ?? DBNull.Value;
            command.Parameters.Add(parameter);
            names[i] = $"@p{i}";
        }
        command.CommandText = string.Format(sql.Format, names);
        return command;
    }
}
