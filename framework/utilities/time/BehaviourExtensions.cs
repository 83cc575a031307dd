namespace Norvane;

/// <summary>Starts and stops routines with a handle that their owner stores.</summary>
public static class BehaviourExtensions
{
    /// <summary>Stops the routine in the handle and starts a new one.</summary>
    public static void StartCleanRoutine(this Component? behaviour, IEnumerator body, ref Routine? handle)
    {
        if (!behaviour.IsAlive()) return;
        behaviour.StopRoutine(handle);
        handle = behaviour.StartRoutine(body);
    }

    public static void StopRoutineIfNotNull(this Component? behaviour, ref Routine? handle)
    {
        if (behaviour.IsAlive()) behaviour.StopRoutine(handle);
    }

    /// <summary>Calls back each frame and then updates the timer, until the timer has finished.</summary>
    public static Routine DoWhileTimerTicking(this Component behaviour, Timer timer, Action<Timer> action)
    {
        return behaviour.StartRoutine(Body());

        IEnumerator Body()
        {
            while (timer.IsRunning)
            {
                action(timer);
                timer.Tick();
                yield return null;
            }
        }
    }

    /// <summary>Calls back once after a delay in game time.</summary>
    public static Routine SetTimeout(this Component behaviour, Action action, float delay) =>
        behaviour.StartRoutine(SetTimeout(action, delay));

    static IEnumerator SetTimeout(Action action, float delay)
    {
        yield return Wait.Seconds(delay);
        action();
    }

    /// <summary>Calls back at regular intervals in game time, starting after the first interval.</summary>
    public static Routine SetInterval(this Component behaviour, Action? action, float delay) =>
        behaviour.StartRoutine(SetInterval(action, delay));

    static IEnumerator SetInterval(Action? action, float delay)
    {
        while (action is not null)
        {
            yield return Wait.Seconds(delay);
            action();
        }
    }

    public static void ClearInterval(this Component behaviour, Routine? handle) => behaviour.StopRoutine(handle);

    public static T GetOrAddComponent<T>(this Component behaviour) where T : Component =>
        behaviour.TryGetComponent<T>(out var found) ? found : behaviour.sceneObject.AddComponent<T>();
}

/// <summary>Cancels tasks with the cancellation source that their owner stores.</summary>
public static class AsyncExtension
{
    /// <summary>Cancels the old source and returns a new one.</summary>
    public static CancellationTokenSource RefreshToken(this CancellationTokenSource? source)
    {
        if (source is { IsCancellationRequested: false }) source.CancelAndDispose();
        return new();
    }

    /// <summary>Cancels the source and returns null, for the owner's field.</summary>
    public static CancellationTokenSource? CancelAndDispose(this CancellationTokenSource? source)
    {
        source?.Cancel();
        source?.Dispose();
        return null;
    }
}
