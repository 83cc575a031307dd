using System.Data.Common;

namespace Backend;

/// <summary>
/// Accounts, documents, files and leaderboards on one database. A game opens it on a file of its own, the server for everybody. Calls that
/// are refused throw a <see cref="BackendException"/>, a database that fails a <see cref="DbException"/>.
/// </summary>
public sealed class BackendStore
{
    private BackendStore(Database database)
    {
        Database = database;
        Accounts = new Accounts(database);
        Leaderboards = new Leaderboards(database);
    }

    public Accounts Accounts { get; }
    public Leaderboards Leaderboards { get; }
    public bool IsSqlite => Database.IsSqlite;
    internal Database Database { get; }

    /// <summary>Opens an SQLite or PostgreSQL database, and creates the tables if they are missing.</summary>
    public static async Task<BackendStore> Open(DbDataSource source) => new(await Database.Open(source));

    /// <summary>Returns the documents and files of one player.</summary>
    /// <param name="session">Tells apart the computers on which the player is signed in; a token will do.</param>
    public PlayerData DataOf(string player, string session = "") => new(Database, player, Passwords.HashKey(session)[..16]);

    /// <summary>Returns the values that the host sets for all games.</summary>
    public Task<string> ReadConfig() => ReadDocument(Tables.Config, Tables.Host);

    /// <summary>Reads any document, for the host. Documents that belong to no player take an empty ID.</summary>
    public Task<string> ReadDocument(string table, string player) => DataOf(player).Get(table);

    /// <summary>Writes any document, for the host. Documents that belong to no player take an empty ID.</summary>
    public async Task WriteDocument(string table, string player, string json)
    {
        Tables.CheckTable(table);
        DocumentJson.Parse(json).Dispose();
        await Database.Write(query => Documents.Replace(query, Tables.OwnerOf(table, player), table, json));
    }

    /// <summary>Copies an SQLite database into a new or empty file, while others go on using it.</summary>
    public Task Backup(string file) => Database.Read(query => query.Execute($"VACUUM INTO {file}"));

    /// <summary>Takes over all that another database has. Players, documents and files that are here already stay as they are.</summary>
    public async Task Import(DbDataSource source) => await Database.CopyFrom(await Database.Open(source));
}
