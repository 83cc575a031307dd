using System.Collections.Concurrent;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Waits for <c>async</c> work. It resumes on the main loop, runs on whatever happens to the object that began it, and
/// ends quietly by its cancellation token.
/// </summary>
public static class Awaiting
{
    /// <summary>Waits as a routine would: <c>await Wait.Seconds(2).For(token)</c>.</summary>
    public static Task For(this Wait wait, CancellationToken token = default)
    {
        if (token.IsCancellationRequested) return Task.FromCanceled(token);
        var source = new TaskCompletionSource();
        Routines.Await(wait, token, done =>
        {
            if (done) source.SetResult();
            else source.SetCanceled(token);
        });
        return source.Task;
    }

    public static TaskAwaiter GetAwaiter(this Wait wait) => wait.For().GetAwaiter();

    public static TaskAwaiter GetAwaiter(this AsyncWork work)
    {
        if (work.IsDone) return Task.CompletedTask.GetAwaiter();
        var source = new TaskCompletionSource();
        work.Completed += source.SetResult;
        return source.Task.GetAwaiter();
    }

    /// <summary>Lets work run that nobody awaits: its error is logged, its cancellation is no error.</summary>
    /// <remarks>No async void, for whose end test runners wait.</remarks>
    public static void Forget(this Task task, EngineObject? context = null)
    {
        if (task.IsCompleted) Report();
        else task.GetAwaiter().OnCompleted(Report);

        void Report()
        {
            if (task.Exception is { InnerExceptions: [var error, ..] }) Log.Exception(error, context);
        }
    }
}

/// <summary>Brings work from other threads back to the main loop, with the routines of the next frame.</summary>
public sealed class MainThread : SynchronizationContext
{
    static readonly ConcurrentQueue<(SendOrPostCallback Call, object? State)> posted = new();
    static MainThread context = new();
    static int mainThread;

    static MainThread()
    {
        Statics.OnReset(posted.Clear);
        // Work that nobody awaited comes to light late, but it does.
        TaskScheduler.UnobservedTaskException += (_, failed) =>
        {
            failed.SetObserved();
            foreach (var error in failed.Exception.InnerExceptions) Log.Exception(error);
        };
    }

    public static bool IsHere => Environment.CurrentManagedThreadId == mainThread;

    public static void Run(Action action) => posted.Enqueue((_ => action(), null));

    /// <summary>Makes the calling thread the main one; hosts call it before the first frame. What an earlier game still awaits never comes back.</summary>
    internal static void Claim()
    {
        context = new();
        mainThread = Environment.CurrentManagedThreadId;
        SetSynchronizationContext(context);
    }

    internal static void RunPosted()
    {
        for (var count = posted.Count; count > 0 && posted.TryDequeue(out var item); count--)
            try { item.Call(item.State); }
            catch (Exception error) { Log.Exception(error); }
    }

    public override void Post(SendOrPostCallback call, object? state)
    {
        if (this == context) posted.Enqueue((call, state));
    }

    public override void Send(SendOrPostCallback call, object? state)
    {
        if (this != context) return;
        if (IsHere)
        {
            call(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        posted.Enqueue((value =>
        {
            try { call(value); }
            finally { done.Set(); }
        }, state));
        done.Wait();
    }
}
