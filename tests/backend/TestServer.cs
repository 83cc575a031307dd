using System.Net.Http.Json;
using System.Text;
using System.Text.Json;
using Blastrix.Server;
using Microsoft.AspNetCore.Builder;
using Microsoft.Data.Sqlite;
using Microsoft.Extensions.DependencyInjection;

namespace Backend.Tests;

/// <summary>The real server on a free port. Each client has its own address, as if it came through a proxy.</summary>
internal sealed class TestServer : IAsyncDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("server-").FullName;
    private WebApplication _app = null!;
    private int _clients;

    public BackendStore Store => _app.Services.GetRequiredService<BackendStore>();
    public string JoinCode { get; private set; } = "";
    public string Folder => _folder;
    public string Url => _app.Urls.First();

    public static async Task<TestServer> Start(params string[] settings)
    {
        var server = new TestServer();
        string[] defaults = ["--Data", server._folder, "--Kestrel:Endpoints:Main:Url", "http://127.0.0.1:0", "--Proxy", "127.0.0.1"];
        server._app = await GameServer.Build([.. defaults, .. settings]);
        await server._app.StartAsync();
        server.JoinCode = (await server.Invite()).JoinCode;
        return server;
    }

    public Task<Invitation> Invite() => Invitations.Make(_app);

    public TestClient Client(string? token = null)
    {
        var number = Interlocked.Increment(ref _clients);
        return new TestClient(Url, $"10.1.{number / 250}.{number % 250 + 1}", token);
    }

    /// <summary>Creates a new player on a separate computer.</summary>
    public async Task<TestClient> Join()
    {
        var client = Client();
        await client.SignIn("/device", $$"""{"key":"{{Guid.NewGuid()}}","code":"{{JoinCode}}"}""");
        return client;
    }

    public async ValueTask DisposeAsync()
    {
        await _app.DisposeAsync();
        SqliteConnection.ClearAllPools();
        Directory.Delete(_folder, true);
    }
}

internal sealed class TestClient
{
    private readonly HttpClient _http;

    public TestClient(string url, string address, string? token)
    {
        _http = new HttpClient { BaseAddress = new Uri(url) };
        _http.DefaultRequestHeaders.Add("X-Forwarded-For", address);
        Token = token;
    }

    public string? Token { get; set; }
    public string Id { get; private set; } = "";

    /// <summary>Sends JSON text or bytes, and returns the status and the body.</summary>
    public async Task<(int Status, string Text)> Send(string method, string path, object? body = null)
    {
        using var request = new HttpRequestMessage(new HttpMethod(method), path);
        if (Token != null) request.Headers.Authorization = new("Bearer", Token);
        // Large requests are then refused before the body is sent.
        request.Headers.ExpectContinue = body is byte[] or string { Length: > 100_000 };
        request.Content = body switch
        {
            HttpContent content => content,
            byte[] bytes => new ByteArrayContent(bytes),
            string json => new StringContent(json, Encoding.UTF8, "application/json"),
            _ => null,
        };
        using var response = await _http.SendAsync(request);
        return ((int)response.StatusCode, await response.Content.ReadAsStringAsync());
    }

    public async Task<string> Get(string path)
    {
        var (status, text) = await Send("GET", path);
        Assert.Equal(200, status);
        return text;
    }

    public async Task<int> Status(string method, string path, object? body = null) => (await Send(method, path, body)).Status;

    public async Task<JsonElement> SignIn(string path, string json)
    {
        var (status, text) = await Send("POST", path, json);
        Assert.True(status == 200, $"{path}: {status} {text}");
        var answer = JsonSerializer.Deserialize<JsonElement>(text);
        (Token, Id) = (answer.GetProperty("token").GetString(), answer.GetProperty("id").GetString()!);
        return answer;
    }
}
