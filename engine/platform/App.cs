namespace Engine;

/// <summary>The program as a whole: going into the background, coming back, and its end, which always takes the same path.</summary>
public static class App
{
    const int HighestFrameRate = 60;
    static bool hasFocus = true, isMinimised;
    static int targetFrameRate = HighestFrameRate;

    static App() => Statics.OnReset(() =>
    {
        hasFocus = true;
        isMinimised = IsPaused = IsQuitting = WantsToQuit = WantsToRestart = false;
        Ended = null;
        TargetFrameRate = HighestFrameRate;
    });

    public static bool IsPaused { get; private set; }
    /// <summary>Set before the first <em>quitting</em> callback; tells the end of the program from ordinary destruction.</summary>
    public static bool IsQuitting { get; private set; }
    /// <summary>
    /// The program may end without another word: it has paused, or its scenes are gone. What waits in memory to be written
    /// is written now.
    /// </summary>
    public static event Action? Persisting;
    /// <summary>Nothing of the game is left but what it shared.</summary>
    public static event Action? Ended;

    /// <summary>Minimised, the game stands still.</summary>
    public static bool StandsStill => isMinimised;
    internal static bool WantsToQuit { get; private set; }
    /// <summary>Whether the program is ending only to start anew.</summary>
    public static bool WantsToRestart { get; private set; }

    /// <summary>Frames a second, 60 at most.</summary>
    public static int TargetFrameRate
    {
        get => targetFrameRate;
        set => targetFrameRate = Math.Clamp(value, 1, HighestFrameRate);
    }

    /// <summary>Ends the program after this frame, as the window's button and a signal do.</summary>
    public static void Quit() => (WantsToQuit, WantsToRestart) = (true, false);

    /// <summary>Ends the program after this frame as <see cref="Quit"/> does, and starts it anew in the same window.</summary>
    public static void Restart()
    {
        if (!WantsToQuit) WantsToQuit = WantsToRestart = true;
    }

    internal static void SetFocus(bool focus)
    {
        if (hasFocus == focus) return;
        hasFocus = focus;
        if (!focus) Devices.ReleaseAll();
        Tell(Callbacks.Focused, focus);
        Settle();
    }

    internal static void SetMinimised(bool minimised)
    {
        isMinimised = minimised;
        Settle();
    }

    // Losing the focus and then being minimised is one pause.
    static void Settle()
    {
        var pause = !hasFocus || isMinimised;
        if (pause == IsPaused) return;
        IsPaused = pause;
        Tell(Callbacks.Paused, pause);
        if (pause) Tell(Persisting);
    }

    /// <summary>Paused, quitting, then the scenes go, the kept objects, and last the assets.</summary>
    internal static void Shutdown()
    {
        if (IsQuitting) return;
        IsPaused = true;
        Tell(Callbacks.Paused, true);
        IsQuitting = true;
        Tell(Callbacks.Quitting, true);
        Scenes.RemoveAll();
        Tell(Ended);
        Assets.EndAll();
        Tell(Persisting);
    }

    static void Tell(Action? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            try { listener(); }
            catch (Exception error) { Log.Exception(error); }
    }

    static void Tell(Callbacks what, bool value)
    {
        foreach (var component in Objects.FindAll<Component>())
        {
            if ((component.callbacks & what) == 0 || component.IsGone) continue;
            try
            {
                if (what == Callbacks.Paused) component.WhenPaused(value);
                else if (what == Callbacks.Focused) component.WhenFocused(value);
                else component.WhenQuitting();
            }
            catch (Exception error) { Log.Exception(error, component); }
        }
    }
}
