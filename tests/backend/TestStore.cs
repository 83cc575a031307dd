using System.Data.Common;
using Microsoft.Data.Sqlite;

namespace Backend.Tests;

/// <summary>A backend with its own SQLite file, which is deleted after the test.</summary>
internal sealed class TestStore : IAsyncDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("backend-").FullName;

    private TestStore() => Source = SqliteFactory.Instance.CreateDataSource($"Data Source={File}");

    public string File => Path.Combine(_folder, "test.db");
    public DbDataSource Source { get; }
    public BackendStore Store { get; private set; } = null!;

    public static async Task<TestStore> Open()
    {
        var test = new TestStore();
        test.Store = await BackendStore.Open(test.Source);
        return test;
    }

    /// <summary>Returns the data of a new player.</summary>
    public async Task<PlayerData> NewPlayer()
    {
        var signIn = await Store.Accounts.SignInDevice(Guid.NewGuid().ToString());
        return Store.DataOf(signIn.Player.Id);
    }

    public ValueTask DisposeAsync()
    {
        SqliteConnection.ClearAllPools();
        Directory.Delete(_folder, true);
        return default;
    }
}
