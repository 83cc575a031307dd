using System.Collections.Concurrent;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Methods for async code. It continues on the main thread, independent of the object that started it, and ends without an error when its
/// cancellation token is cancelled.
/// </summary>
public static class Awaiting
{
    /// <summary>Waits like a routine: <c>await Wait.Seconds(2).For(token)</c>.</summary>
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

    /// <summary>For work that nobody awaits: exceptions are logged, and cancellation is ignored.</summary>
    /// <remarks>This avoids async void methods, which test runners would wait for.</remarks>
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

/// <summary>Continues work from other threads on the main thread, together with the routines of the next frame.</summary>
public sealed class MainThread : SynchronizationContext
{
    static readonly ConcurrentQueue<(SendOrPostCallback Call, object? State)> _posted = new();
    static MainThread _context = new();
    static int _mainThread;

    static MainThread()
    {
        Statics.OnReset(_posted.Clear);
        // Exceptions in work that nobody awaited are reported late, with the next garbage collection.
        TaskScheduler.UnobservedTaskException += (_, failed) =>
        {
            failed.SetObserved();
            foreach (var error in failed.Exception.InnerExceptions) Log.Exception(error);
        };
    }

    public static bool IsHere => Environment.CurrentManagedThreadId == _mainThread;

    public static void Run(Action action) => _posted.Enqueue((_ => action(), null));

    /// <summary>
    /// Makes the calling thread the main thread. Hosts call this before the first frame. Async code from an earlier game is never
    /// continued.
    /// </summary>
    internal static void Claim()
    {
        _context = new();
        _mainThread = Environment.CurrentManagedThreadId;
        SetSynchronizationContext(_context);
    }

    internal static void RunPosted()
    {
        for (var count = _posted.Count; count > 0 && _posted.TryDequeue(out var item); count--)
            try { item.Call(item.State); }
            catch (Exception error) { Log.Exception(error); }
    }

    public override void Post(SendOrPostCallback call, object? state)
    {
        if (this == _context) _posted.Enqueue((call, state));
    }

    public override void Send(SendOrPostCallback call, object? state)
    {
        if (this != _context) return;
        if (IsHere)
        {
            call(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        _posted.Enqueue((value =>
        {
            try { call(value); }
            finally { done.Set(); }
        }, state));
        done.Wait();
    }
}
