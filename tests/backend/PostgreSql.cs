using System.Diagnostics;

namespace Backend.Tests;

/// <summary>
/// A temporary PostgreSQL server that only accepts connections through a socket in its folder. Disposing it deletes everything.
/// </summary>
internal sealed class PostgreSql : IDisposable
{
    /// <summary>The folder of the programs, which Debian does not add to the path. Null if PostgreSQL is not installed.</summary>
    private static readonly string? _programs = (Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator)
        .Concat(Directory.Exists("/usr/lib/postgresql")
            ? Directory.GetDirectories("/usr/lib/postgresql").Order().Reverse().Select(version => $"{version}/bin") : [])
        .FirstOrDefault(folder => File.Exists(Path.Combine(folder, "pg_ctl")));

    // Use a short path, because that of a socket is limited to about 100 characters.
    private readonly string _folder = Path.Combine(Path.GetTempPath(), $"pg-{Random.Shared.Next():x}");

    public PostgreSql()
    {
        Run("initdb", "-D", _folder, "-A", "trust", "-U", "blastrix", "-E", "UTF8", "--locale=C", "-N");
        Start();
    }

    public static bool IsInstalled => _programs != null && !OperatingSystem.IsWindows();

    public string Connection => $"Host={_folder};Username=blastrix;Database=postgres;Timeout=5;Maximum Pool Size=15";

    public void Start() =>
        Run("pg_ctl", "start", "-w", "-D", _folder, "-l", $"{_folder}/log", "-o", $"-k {_folder} -c listen_addresses='' -c fsync=off");

    public void Stop() => Run("pg_ctl", "stop", "-w", "-D", _folder, "-m", "immediate");

    public void Dispose()
    {
        Stop();
        Directory.Delete(_folder, true);
    }

    // PostgreSQL refuses to run as root, so root starts it as the user that its package has created.
    private static void Run(string program, params string[] arguments)
    {
        program = Path.Combine(_programs!, program);
        var start = Environment.UserName == "root"
            ? new ProcessStartInfo("runuser", ["-u", "postgres", "--", program, .. arguments])
            : new ProcessStartInfo(program, arguments);
        start.WorkingDirectory = Path.GetTempPath();
        start.RedirectStandardOutput = true; // otherwise, its half lines swallow test results, which are sent the same way
        using var process = Process.Start(start)!;
        process.WaitForExit();
        if (process.ExitCode != 0)
            throw new InvalidOperationException($"{program} {string.Join(' ', arguments)} ended with {process.ExitCode}.");
    }
}
