using System.Reflection;
using System.Runtime.CompilerServices;
using Xunit.v3;

[assembly: Engine.Tests.FailOnLoggedErrors]

namespace Engine.Tests;

/// <summary>
/// The engine logs errors and continues, so a broken game could pass its tests. This class makes each logged error fail the current test,
/// unless the test calls <see cref="ExpectError"/>.
/// </summary>
public static class LoggedErrors
{
    const int MaxShown = 5;

    static readonly List<(LogEntry Entry, string Origin)> logged = [];
    static readonly List<string> expected = [], allowed = [];
    static string origin = "";

    /// <summary>The test must log at least one error with this text, before or after this call.</summary>
    public static void ExpectError(string text) => expected.Add(text);

    /// <summary>The test may log errors with this text, but does not have to.</summary>
    public static void AllowError(string text) => allowed.Add(text);

    /// <summary>Throws if there was an unexpected error or an expected one was not logged, and then starts again.</summary>
    public static void CheckLoggedErrors()
    {
        List<string> faults;
        lock (logged)
        {
            faults =
            [
                .. expected.Where(text => !logged.Exists(error => error.Entry.Message.Contains(text)))
                    .Select(text => $"No logged error contains \"{text}\"."),
                .. logged.Where(error => !expected.Concat(allowed).Any(error.Entry.Message.Contains))
                    .DistinctBy(error => error.Entry.Message).Take(MaxShown)
                    .Select(error => $"Unexpected error{error.Origin}: {error.Entry.Text}\n{OwnFrames(error.Entry.Stack)}"),
            ];
            logged.Clear();
            expected.Clear();
            allowed.Clear();
        }
        if (faults.Count > 0) Assert.Fail(string.Join('\n', faults));
    }

    static string OwnFrames(string stack) =>
        string.Join('\n', stack.Split('\n').Where(line => line.Contains(":line ") && !line.Contains("Log.cs")).Take(8));

    internal static void NoteRunning(MethodInfo test, bool isRunning) =>
        origin = isRunning ? "" : $" in a constructor, or in the teardown of {test.DeclaringType?.Name}.{test.Name}";

    [ModuleInitializer]
    internal static void Install()
    {
        // Resets run in the order of registration. The first call registers those of Log, which then run before this one.
        Listen();
        Statics.OnReset(Listen);
    }

    static void Listen()
    {
        Log.ToConsole = false;
        Log.Written += entry =>
        {
            if (!entry.IsError) return;
            lock (logged) logged.Add((entry, origin));
        };
    }
}

[AttributeUsage(AttributeTargets.Assembly)]
sealed class FailOnLoggedErrorsAttribute : BeforeAfterTestAttribute
{
    public override void Before(MethodInfo test, IXunitTest _) => LoggedErrors.NoteRunning(test, true);

    public override void After(MethodInfo test, IXunitTest _)
    {
        LoggedErrors.NoteRunning(test, false);
        CheckLoggedErrors();
    }
}
