using System.Data.Common;
using System.Text.Json.Nodes;
using Backend;

namespace Norvane;

/// <summary>Uses this computer as the backend, with one database in the save folder. All work is done on other threads.</summary>
/// <param name="connect">
/// Connects to the SQLite database at a path and closes all older connections. Called on another thread, because it loads the library.
/// </param>
/// <param name="isDamage">
/// Returns whether an error means that the file is damaged. Others, such as that of a full disk, only last for a while.
/// </param>
public sealed class LocalBackend(string folder, Func<string, DbDataSource> connect, Predicate<DbException> isDamage)
    : IBackend, IDocuments, IFiles, ILeaderboards, IRemoteValues
{
    readonly LocalAccounts _accounts = new(new(Path.Combine(folder, "account.json")));
    BackendStore _store = null!;
    IReadOnlyList<PracticeMiner> _practiceMiners = [];

    public string Name => "This computer";
    public bool IsJoined => true;
    public IAccounts Accounts => _accounts;
    public IDocuments Documents => this;
    public IFiles Files => this;
    public ILeaderboards Leaderboards => this;
    public IRemoteValues RemoteValues => this;

    public async Task Open()
    {
        _accounts.Store = _store = await Run(OpenStore);
        await _accounts.Open();
    }

    async Task<BackendStore> OpenStore()
    {
        var path = Path.Combine(folder, "account.db");
        try { return await BackendStore.Open(connect(path)); }
        catch (DbException error) when (isDamage(error) && File.Exists(path))
        {
            // Nothing is lost, because the saves contain all of it too.
            Log.Warning($"{path} is damaged and is created again: {error.Message}");
            var fresh = connect(path);
            File.Move(path, path + ".damaged", overwrite: true);
            foreach (var rest in (string[])["-wal", "-shm"]) File.Delete(path + rest);
            return await BackendStore.Open(fresh);
        }
    }

    public Task<Dictionary<string, object?>> Get(string table) => Use(async data => DocumentJson.Read(await data.Get(table)));

    public async Task Set(string table, Dictionary<string, object?> fields)
    {
        var json = DocumentJson.Write(fields); // at once, because the game may change the fields before they are stored
        await Use(data => data.Set(table, json));
    }

    public async Task Update(string table, Dictionary<string, object?> fields)
    {
        var json = DocumentJson.Write(fields);
        await Use(data => data.Update(table, json));
    }

    Task IDocuments.Delete(string table) => Use(data => data.Delete(table));

    public Task Put(string path, byte[] file) => Use(data => data.WriteFile(path, file));
    public Task PutTogether(string folder, IReadOnlyDictionary<string, byte[]> files) => Use(data => data.WriteFiles(folder, files));
    Task IFiles.Delete(string path) => Use(data => data.DeleteFile(path));

    Task<byte[]?> IFiles.Get(string path, int mostBytes) => Use(async data =>
    {
        var file = await data.ReadFile(path);
        return file?.Length > mostBytes ? throw CloudException.TooLarge() : file;
    });

    public Task<object?> Call(string function) => Use<object?>(async data =>
    {
        var paths = await data.ListFiles();
        if (function == "deleteUsersFiles") await data.DeleteFiles();
        return new Dictionary<string, object?> { ["statusCode"] = "200", ["body"] = paths.ToList<object?>() };
    });

    async Task<byte[]?> ILeaderboards.Get(string path, int mostBytes)
    {
        await WriteLeaderboards();
        return await Files.Get(path, mostBytes);
    }

    public async Task<string?> GetNote(string path, string note)
    {
        await WriteLeaderboards();
        return await Use(
            async data => await data.ReadMetadata(path) is { } notes ? DocumentJson.Read(notes).GetValueOrDefault(note)?.ToString() : null);
    }

    // A server does this automatically once a day.
    Task WriteLeaderboards()
    {
        var (now, miners) = (Clock.UtcTime, _practiceMiners);
        return Run(() => _store.Leaderboards.WriteIfDue(now, miners));
    }

    void ILeaderboards.Invite(IReadOnlyList<PracticeMiner> miners) => _practiceMiners = miners;

    public Task<JsonObject> Fetch() => Run(async () => (JsonObject)JsonNode.Parse(await _store.ReadConfig())!);

    async Task<T> Use<T>(Func<PlayerData, Task<T>> work)
    {
        var data = _store.DataOf(_accounts.PlayerId);
        return await Run(() => work(data));
    }

    Task Use(Func<PlayerData, Task> work) => Use(async data =>
    {
        await work(data);
        return true;
    });

    internal static async Task<T> Run<T>(Func<Task<T>> work)
    {
        try { return await Task.Run(work); }
        catch (BackendException refusal) { throw CloudException.Of((int)refusal.Refusal, refusal.Message); }
        catch (Exception error) when (error is DbException or IOException or UnauthorizedAccessException)
        {
            throw new CloudException(CloudFailure.NoAnswer, "The account on this computer cannot be used.", error);
        }
    }
}

sealed class LocalAccounts(SessionFile file) : SessionAccounts(file)
{
    public BackendStore Store { get; set; } = null!;

    public override async Task Open()
    {
        await base.Open();
        if (Session.Token is not { } token || await LocalBackend.Run(() => Store.Accounts.Find(token)) is not null) return;
        // The session has expired, or the database was recreated. Sign in again automatically.
        if (Session.DeviceKey is null) await End();
        else await SignInWithDevice();
    }

    public override async Task<Account> SignInWithDevice()
    {
        // Store the key before using it. Otherwise a crash in between would leave an account without an owner.
        var key = Session.DeviceKey ?? Guid.NewGuid().ToString("N");
        if (Session.DeviceKey is null) await Keep(Session with { DeviceKey = key });
        return await Begin(await LocalBackend.Run(() => Store.Accounts.SignInDevice(key)));
    }

    protected override Task<SignIn> BeginSession(string name, string password) =>
        LocalBackend.Run(() => Store.Accounts.SignIn(name, password, address: ""));
    protected override Task<SignIn> CreateAccount(string name, string password) =>
        LocalBackend.Run(() => Store.Accounts.SignUp(name, password));

    protected override Task ChangeDisplayName(string displayName) => LocalBackend.Run(async () =>
    {
        await Store.Accounts.SetDisplayName(PlayerId, displayName);
        return true;
    });

    protected override Task EndSession(string token) => LocalBackend.Run(async () =>
    {
        await Store.Accounts.SignOut(token);
        return true;
    });
}
