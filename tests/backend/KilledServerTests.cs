using System.Diagnostics;

namespace Backend.Tests;

public sealed class KilledServerTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("killed-").FullName;
    private Process? _server;

    public void Dispose()
    {
        Kill();
        Directory.Delete(_folder, true);
    }

    [Fact]
    public async Task Every_confirmed_write_outlives_a_killed_server_and_a_save_is_never_written_in_part()
    {
        var (url, code) = Start();
        var players = await Task.WhenAll(Enumerable.Range(0, 10).Select(async i =>
        {
            var player = new TestClient(url, $"10.2.0.{i + 1}", null);
            await player.SignIn("/device", $$"""{"key":"{{Guid.NewGuid()}}","code":"{{code}}"}""");
            return player;
        }));

        var writing = players.Select(WriteUntilKilled).ToArray();
        await Task.Delay(500);
        Kill();
        var confirmed = await Task.WhenAll(writing);

        (url, _) = Start();
        foreach (var (player, last) in players.Zip(confirmed))
        {
            var again = new TestClient(url, "10.2.1.1", player.Token);
            var stored = (long)(DocumentJson.Read(await again.Get("/doc/Common")).GetValueOrDefault("Count") ?? 0L);
            Assert.InRange(stored, last, last + 1); // the last write may have been stored without a response
            // Either both are from the same write, or neither has been written yet.
            Assert.Equal(await again.Send("GET", $"/file/{player.Id}/Default.save"), await again.Send("GET", $"/file/{player.Id}/Map1.save"));
        }
    }

    private static async Task<long> WriteUntilKilled(TestClient player)
    {
        for (var count = 1L; ; count++)
            try
            {
                Assert.Equal(200, await player.Status("POST", "/doc/Common", $$"""{"Count":{{count}}}"""));
                var content = new byte[100_000];
                Array.Fill(content, (byte)count);
                Assert.Equal(200, await player.Status("PUT", "/file/" + player.Id,
                    FileBundle.Pack(new Dictionary<string, byte[]> { ["Default.save"] = content, ["Map1.save"] = content })));
            }
            catch (HttpRequestException)
            {
                return count - 1;
            }
    }

    private (string Url, string JoinCode) Start()
    {
        var program = Path.Combine(AppContext.BaseDirectory, "Blastrix.Server.dll");
        _server = Process.Start(new ProcessStartInfo("dotnet",
            [program, "--Data", _folder, "--Kestrel:Endpoints:Main:Url", "http://127.0.0.1:0", "--Proxy", "127.0.0.1"])
        {
            RedirectStandardOutput = true,
        })!;
        while (_server.StandardOutput.ReadLine() is { } line)
            if (Invitation.TryParse(line, out var invitation)) return ($"http://{invitation.Host}:{invitation.Port}", invitation.JoinCode);
        throw new InvalidOperationException("The server did not start.");
    }

    private void Kill()
    {
        _server?.Kill();
        _server?.WaitForExit();
    }
}
