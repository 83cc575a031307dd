using System.IO.Compression;
using System.Text;

namespace Backend.Tests;

/// <summary>A server with SQLite and, if installed, one with PostgreSQL, shared by all tests in this file.</summary>
public sealed class Servers : IAsyncLifetime
{
    private readonly Dictionary<string, TestServer> _servers = [];
    private PostgreSql? _postgreSql;

    public static TheoryData<string> Databases => PostgreSql.IsInstalled ? ["SQLite", "PostgreSQL"] : ["SQLite"];

    internal TestServer this[string database] => _servers[database];

    public async ValueTask InitializeAsync()
    {
        _servers["SQLite"] = await TestServer.Start();
        if (!PostgreSql.IsInstalled) return;
        _postgreSql = new PostgreSql();
        _servers["PostgreSQL"] = await TestServer.Start("--PostgreSQL", _postgreSql.Connection);
    }

    public async ValueTask DisposeAsync()
    {
        foreach (var server in _servers.Values) await server.DisposeAsync();
        _postgreSql?.Dispose();
    }
}

public class ServerTests(Servers servers) : IClassFixture<Servers>
{
    private const string _password = "correct horse";

    public static TheoryData<string> Databases => Servers.Databases;

    [Theory, MemberData(nameof(Databases))]
    public async Task Progress_of_one_computer_arrives_on_another(string database)
    {
        var server = servers[database];
        var here = await server.Join();
        Assert.Equal(200, await here.Status("POST", "/doc/Common", """{"PlayerLevel":3,"Time":638712345678901234}"""));
        Assert.Equal(200, await here.Status("PATCH", "/doc/Common", """{"PlayerLevel":4}"""));
        Assert.Equal(200, await here.Status("PUT", $"/file/{here.Id}/Map1.save", new byte[] { 7, 0, 255 }));
        Assert.Equal(200, await here.Status("PUT", "/account", $$"""{"name":"{{database}} Ann","password":"{{_password}}"}"""));
        Assert.Equal(200, await here.Status("PUT", "/account/name", """{"name":"Pebble"}"""));

        var there = server.Client();
        var answer = await there.SignIn("/login", $$"""{"name":"{{database}} ann","password":"{{_password}}"}""");
        Assert.Equal((here.Id, "Pebble", false),
            (there.Id, answer.GetProperty("displayName").GetString(), answer.GetProperty("isNew").GetBoolean()));
        Assert.Equal("""{"PlayerLevel":4,"Time":638712345678901234}""", await there.Get("/doc/Common"));
        Assert.Equal($$"""{"statusCode":"200","body":["{{there.Id}}/Map1.save"]}""",
            (await there.Send("POST", "/call/listUsersFiles")).Text);
        Assert.Equal(3, (await there.Get($"/file/{there.Id}/Map1.save")).Length);
        Assert.Equal(204, await there.Status("GET", $"/file/{there.Id}/Map2.save"));
        Assert.Equal(404, await there.Status("PATCH", "/doc/Missing", "{}"));

        Assert.Equal(200, await there.Status("POST", "/call/deleteUsersFiles"));
        Assert.Equal(200, await there.Status("DELETE", "/doc/Common"));
        Assert.Equal("{}", await here.Get("/doc/Common"));
        Assert.Equal(200, await here.Status("POST", "/logout"));
        Assert.Equal(401, await here.Status("GET", "/account"));
        Assert.Equal(200, await there.Status("GET", "/account"));
    }

    [Theory, MemberData(nameof(Databases))]
    public async Task No_call_reaches_the_data_of_another_player(string database)
    {
        var server = servers[database];
        var (ann, eve) = (await server.Join(), await server.Join());
        await ann.Send("POST", "/doc/Common", """{"Coins":5}""");
        await ann.Send("PUT", $"/file/{ann.Id}/Map1.save", new byte[] { 1 });
        await server.Store.WriteDocument(Tables.Mail, eve.Id, """{"m1":{"Title":"Hi","IsRead":false}}""");
        const string json = """{"Coins":999}""";
        var (surrogate, surrogateName) = ("""{"A":"\ud800"}""", """{"\ud800":{"IsRead":true}}""");

        (string Method, string Path, object? Body, int Status)[] attacks =
        [
            // Other players' files
            ("GET", $"/file/{ann.Id}/Map1.save", null, 403), ("GET", $"/meta/{ann.Id}/Map1.save", null, 403),
            ("PUT", $"/file/{ann.Id}/Map1.save", new byte[] { 2 }, 403), ("DELETE", $"/file/{ann.Id}/Map1.save", null, 403),
            ("GET", $"/file/{eve.Id}/../{ann.Id}/Map1.save", null, 403), ("GET", $"/file/{eve.Id}/%2e%2e/{ann.Id}/Map1.save", null, 403),
            ("GET", $"/file/{eve.Id}/..%2f{ann.Id}%2fMap1.save", null, 400),
            ("PUT", $"/file/{eve.Id}/..%5cMap1.save", new byte[] { 2 }, 400),
            ("PUT", $"/file/{eve.Id}/.hidden", new byte[] { 2 }, 400), ("PUT", $"/file/{eve.Id}/a%00.save", new byte[] { 2 }, 400),
            ("PUT", $"/file/{eve.Id}", new byte[] { 2 }, 400), ("PUT", $"/file/{eve.Id}//a", new byte[] { 2 }, 400),
            ("PUT", $"/file/{eve.Id}/C:a", new byte[] { 2 }, 400),
            ("GET", $"/file/{new string('a', 300)}/a", null, 400),
            // Tables that don't belong to the player, and SQL in names
            ("GET", $"/doc/{ann.Id}%2fCommon", null, 400), ("GET", "/doc/Common'%20OR%20'1'='1", null, 400),
            ("POST", "/doc/Common;DROP%20TABLE%20player", json, 400),
            ("POST", $"/doc/{new string('a', 65)}", json, 400),
            // Documents that only the host writes
            ("POST", "/doc/Shared", json, 403), ("PATCH", "/doc/Config", json, 403), ("DELETE", "/doc/Shared", null, 403),
            ("POST", "/doc/Leaderboard", json, 403), ("DELETE", "/doc/Leaderboard", null, 403),
            ("PUT", "/file/Leaderboard-Exp-General/page0.json", new byte[] { 2 }, 403),
            ("POST", "/doc/MailBox", """{"m2":{"Rewards":{"Coin":999}}}""", 403),
            ("PATCH", "/doc/MailBox", """{"m2":{"IsRead":true,"Rewards":{"Coin":999}}}""", 404),
            ("PATCH", "/doc/MailBox", """{"m1":{"IsRead":false}}""", 400), ("PATCH", "/doc/MailBox", """{"m1":5}""", 400),
            // Invalid content
            ("POST", "/doc/Common", "[1]", 400), ("POST", "/doc/Common", "", 400), ("POST", "/doc/Common", "{", 400),
            ("POST", "/doc/Common", """{"A":1,"A":2}""", 400),
            ("POST", "/doc/Common", surrogate, 400), ("POST", "/doc/Common", surrogateName, 400),
            ("PATCH", "/doc/MailBox", surrogateName, 400),
            ("POST", "/doc/Common", Encoded("gzip", [1, 2, 3, 4]), 400), ("POST", "/login", Encoded("deflate", [1, 2, 3, 4]), 400),
            ("PUT", $"/file/{eve.Id}/a.save", Encoded("br", [1]), 415),
            ("POST", "/doc/Common", string.Concat(Enumerable.Repeat("""{"A":""", 100)) + "1" + new string('}', 100), 400),
            ("PUT", "/account/name", """{"name":{}}""", 400), ("PUT", "/account/name", """{"name":"a\u0000"}""", 400),
            ("PUT", "/account/name", "{}", 400),
            ("PUT", "/account", """{"name":"x","password":null}""", 400), ("POST", "/login", """{"name":null,"password":1}""", 400),
            ("POST", "/login", """{"name":"' OR 1=1 --","password":"' OR 1=1 --"}""", 403),
            ("POST", "/login", """{"name":"a\ud800","password":"x"}""", 400),
            // Too large
            ("POST", "/doc/Common", $$"""{"A":"{{new string('x', Limits.DocumentBytes)}}"}""", 413),
            ("PUT", $"/file/{eve.Id}/a.save", new byte[Limits.FileBytes + 1], 413),
            ("PUT", $"/file/{eve.Id}/a.save", Packed(new byte[Limits.FileBytes + 1]), 413),
            ("POST", "/doc/Common", Packed(new byte[Limits.DocumentBytes + 1]), 413),
            ("POST", "/login", Packed(Encoding.UTF8.GetBytes($$"""{"name":"{{new string('x', 100_000)}}","password":"x"}""")), 413),
            // Routes that don't exist
            ("GET", "/write/Config", null, 404), ("GET", "/", null, 404), ("POST", "/call/anything", null, 404),
        ];
        var wrong = new List<string>();
        foreach (var (method, path, body, expected) in attacks)
        {
            var (status, text) = await eve.Send(method, path, body);
            if (status != expected) wrong.Add($"{method} {path[..Math.Min(path.Length, 80)]}: {status} instead of {expected} {text}");
        }
        Assert.Empty(wrong);

        Assert.Equal("""{"Coins":5}""", await ann.Get("/doc/Common"));
        Assert.Equal("\u0001", await ann.Get($"/file/{ann.Id}/Map1.save"));
        Assert.Equal("{}", await eve.Get("/doc/Common"));
        Assert.Equal("""{"statusCode":"200","body":[]}""", (await eve.Send("POST", "/call/listUsersFiles")).Text);
    }

    private static ByteArrayContent Packed(byte[] file)
    {
        var packed = new MemoryStream();
        using (var packing = new GZipStream(packed, CompressionLevel.Fastest)) packing.Write(file);
        return Encoded("gzip", packed.ToArray());
    }

    private static ByteArrayContent Encoded(string encoding, byte[] body) =>
        new(body) { Headers = { ContentType = new("application/json"), ContentEncoding = { encoding } } };

    [Theory, MemberData(nameof(Databases))]
    public async Task Without_a_session_hardly_anything_answers(string database)
    {
        var server = servers[database];
        var ann = await server.Join();
        foreach (var token in new[] { null, "", "x", "' OR '1'='1", ann.Id, ann.Token!.ToUpperInvariant(), ann.Token[..^1],
            ann.Token + "0" })
        {
            var eve = server.Client(token);
            foreach (var (method, path) in new[] { ("GET", "/account"), ("GET", "/doc/Common"), ("PATCH", "/doc/MailBox"),
                ("GET", "/doc/Shared"), ("GET", $"/file/{ann.Id}/a"), ("POST", "/logout"), ("GET", "/x") })
                Assert.Equal((path, 401), (path, await eve.Status(method, path)));
            Assert.Equal(200, await eve.Status("GET", "/config"));
            Assert.Equal(200, await eve.Status("GET", "/health"));
        }
    }

    [Theory, MemberData(nameof(Databases))]
    public async Task Only_invited_players_can_sign_up(string database)
    {
        var server = servers[database];
        var eve = server.Client();
        foreach (var code in new[] { "null", "\"\"", "\"AAAAAAAAAAAA\"", $"\"{server.JoinCode.ToLowerInvariant()}\"" })
        {
            Assert.Equal(403, await eve.Status("POST", "/device", $$"""{"key":"{{Guid.NewGuid()}}","code":{{code}}}"""));
            Assert.Equal(403, await eve.Status("POST", "/account", $$"""{"name":"Eve","password":"{{_password}}","code":{{code}}}"""));
        }

        // Existing players can sign in without the code, so that the host can change it.
        var key = Guid.NewGuid();
        await eve.SignIn("/device", $$"""{"key":"{{key}}","code":"{{server.JoinCode}}"}""");
        await eve.SignIn("/device", $$"""{"key":"{{key}}"}""");
    }

    [Fact]
    public async Task Nobody_escapes_the_limits_by_claiming_another_address()
    {
        await using var server = await TestServer.Start("--Proxy", "");
        var statuses = new List<int>();
        for (var i = 0; i < 25; i++) statuses.Add(await server.Client().Status("POST", "/login", """{"name":"ann","password":"wrong"}"""));
        Assert.Equal(429, statuses[^1]);
        Assert.Equal(Limits.TriesPerAddress, statuses.Count(status => status == 403));
    }

    [Fact]
    public async Task Secrets_are_stored_only_as_hashes()
    {
        await using var server = await TestServer.Start();
        var key = Guid.NewGuid().ToString();
        var ann = server.Client();
        await ann.SignIn("/device", $$"""{"key":"{{key}}","code":"{{server.JoinCode}}"}""");
        var bob = server.Client();
        await bob.SignIn("/account", $$"""{"name":"Bob","password":"{{_password}}","code":"{{server.JoinCode}}"}""");

        var backup = Path.Combine(server.Folder, "backup.db");
        await server.Store.Backup(backup);
        var stored = Encoding.Latin1.GetString(await File.ReadAllBytesAsync(backup));
        Assert.Contains(ann.Id, stored);
        foreach (var secret in new[] { key, _password, ann.Token!, bob.Token! })
            Assert.DoesNotContain(secret, stored, StringComparison.OrdinalIgnoreCase);
    }

    [Fact]
    public async Task Games_talk_only_to_the_key_of_the_invitation()
    {
        await using var server = await TestServer.Start("--Kestrel:Endpoints:Main:Url", "https://127.0.0.1:0");
        var invitation = await server.Invite();
        Assert.Equal("ok", await Ask(invitation));
        await Assert.ThrowsAsync<HttpRequestException>(() => Ask(invitation with { Fingerprint = new string('0', 32) }));

        static async Task<string> Ask(Invitation invitation)
        {
            using var handler = new SocketsHttpHandler
            {
                SslOptions =
                {
                    RemoteCertificateValidationCallback = (_, certificate, _, _) =>
                        invitation.IsFrom((System.Security.Cryptography.X509Certificates.X509Certificate2?)certificate)
                }
            };
            using var http = new HttpClient(handler);
            return await http.GetStringAsync(new Uri(invitation.Address, "health"));
        }
    }
}
