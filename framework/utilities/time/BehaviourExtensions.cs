namespace Norvane;

/// <summary>Starts and stops routines through a handle that their owner keeps.</summary>
public static class BehaviourExtensions
{
    /// <summary>Starts the routine in place of the one the handle holds.</summary>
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

    /// <summary>Calls back each frame, and ticks the timer after it, until the timer is finished.</summary>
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

    /// <summary>Calls back once after some game seconds.</summary>
    public static Routine SetTimeout(this Component behaviour, Action action, float delay) => behaviour.StartRoutine(SetTimeout(action, delay));

    static IEnumerator SetTimeout(Action action, float delay)
    {
        yield return Wait.Seconds(delay);
        action();
    }

    /// <summary>Calls back every so many game seconds, the first time after one such span.</summary>
    public static Routine SetInterval(this Component behaviour, Action? action, float delay) => behaviour.StartRoutine(SetInterval(action, delay));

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

/// <summary>Ends awaited work through the cancellation source that its owner keeps.</summary>
public static class AsyncExtension
{
    /// <summary>Ends what runs on the old source and gives a fresh one.</summary>
    public static CancellationTokenSource RefreshToken(this CancellationTokenSource? source)
    {
        if (source is { IsCancellationRequested: false }) source.CancelAndDispose();
        return new();
    }

    /// <summary>Ends what runs on the source; gives null, for the owner's field.</summary>
    public static CancellationTokenSource? CancelAndDispose(this CancellationTokenSource? source)
    {
        source?.Cancel();
        source?.Dispose();
        return null;
    }
}
