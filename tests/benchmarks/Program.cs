using System.Diagnostics;
using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;
using Engine;

namespace Benchmarks;

/// <summary>
/// Prints all measurements with their limits. Since computers differ, each line also contains the time relative to a reference: a fixed
/// calculation that is measured right before it. Arguments select methods by name, as in "Enemy" or "MapRows.Change".
/// </summary>
static class Program
{
    const string InThisProcess = "--here";

    static IEnumerable<MethodInfo> Methods => typeof(Program).Assembly.GetTypes().OrderBy(type => type.Name)
        .SelectMany(type => type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
        .Where(method => method.IsDefined(typeof(RowAttribute)) || method.IsDefined(typeof(RowsAttribute)));

    static int Main(string[] words)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        switch (words)
        {
            case [StartRows.EmptyWindow, ..]:
                StartRows.OpenAndQuit();
                return 0;
            case [InThisProcess, var name]:
                Print(Methods.Single(method => NameOf(method) == name));
                return 0;
            default:
                Console.WriteLine(Reading.Header);
                var chosen = Methods.Select(NameOf)
                    .Where(name => words is [] || words.Any(word => name.Contains(word, StringComparison.OrdinalIgnoreCase)));
                return chosen.Count(name => !RunApart(name)) == 0 ? 0 : 1;
        }
    }

    static string NameOf(MethodInfo method) => $"{method.DeclaringType!.Name}.{method.Name}";

    /// <summary>
    /// Uses a new process, so that no measurement benefits from code that an earlier one has compiled. Returns false if it crashed.
    /// </summary>
    static bool RunApart(string name)
    {
        using var process = Process.Start("dotnet", [typeof(Program).Assembly.Location, InThisProcess, name]);
        process.WaitForExit();
        return process.ExitCode == 0;
    }

    static void Print(MethodInfo method)
    {
        var yardstick = Measure.Fastest(Yardstick);
        var readings = method.Invoke(null, null) switch
        {
            double value => [method.GetCustomAttribute<RowAttribute>()!.With(value)],
            Reading reading => [reading],
            var several => (IEnumerable<Reading>)several!,
        };
        foreach (var reading in readings) Console.WriteLine(reading.ToLine(yardstick));
        Statics.Reset();
    }

    /// <summary>Takes about 10 µs on a desktop computer.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void Yardstick()
    {
        var state = 1u;
        for (var i = 0; i < 10_000; i++) state = state * 1664525 + 1013904223 ^ state >> 13;
        Measure.Keep = state;
    }
}
