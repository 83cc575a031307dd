using Backend;
using Blastrix.Server;
using Microsoft.AspNetCore.Builder;
using Microsoft.Data.Sqlite;

namespace Norvane.Tests;

/// <summary>The server that players host, on a free port of this computer with TLS.</summary>
sealed class RealServer : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("server").FullName;
    readonly WebApplication app;

    public RealServer()
    {
        // Not on the test's thread, where async code only continues with the game's frames.
        (app, Invitation) = Task.Run(async () =>
        {
            var app = await GameServer.Build(["--Data", folder, "--Kestrel:Endpoints:Main:Url", "https://127.0.0.1:0"]);
            await app.StartAsync();
            return (app, await Invitations.Make(app));
        }).Result;
    }

    public Invitation Invitation { get; }

    public void Dispose()
    {
        Task.Run(async () =>
        {
            await app.StopAsync();
            await app.DisposeAsync();
        }).Wait();
        SqliteConnection.ClearAllPools();
        Directory.Delete(folder, recursive: true);
    }
}
