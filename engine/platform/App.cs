namespace Engine;

/// <summary>The application: pausing, resuming, and shutting down, which always takes the same path.</summary>
public static class App
{
    /// <summary>The name of the program, which its folders also have.</summary>
    public const string Name = "Blastrix";

    const int HighestFrameRate = 60;
    static bool _hasFocus = true, _isMinimised;
    static int _targetFrameRate = HighestFrameRate;

    static App() => Statics.OnReset(() =>
    {
        _hasFocus = true;
        _isMinimised = IsPaused = IsQuitting = WantsToQuit = WantsToRestart = false;
        Ended = null;
        TargetFrameRate = HighestFrameRate;
    });

    public static bool IsPaused { get; private set; }
    /// <summary>Set before the first <em>quitting</em> callback, to distinguish the end of the program from normal destruction.</summary>
    public static bool IsQuitting { get; private set; }
    /// <summary>
    /// Raised when the program may end at any time: it has been paused, or its scenes have been destroyed. Write all pending data now.
    /// </summary>
    public static event Action? Persisting;
    /// <summary>Raised after all scenes, kept objects and assets have been destroyed.</summary>
    public static event Action? Ended;

    /// <summary>True if the game is stopped because the window is minimised.</summary>
    public static bool StandsStill => _isMinimised;
    internal static bool WantsToQuit { get; private set; }
    /// <summary>Whether the program ends in order to restart.</summary>
    public static bool WantsToRestart { get; private set; }

    /// <summary>The scene with which it restarts; null for the game's own.</summary>
    public static string? NextScene { get; private set; }

    /// <summary>Frames per second, at most 60.</summary>
    public static int TargetFrameRate
    {
        get => _targetFrameRate;
        set => _targetFrameRate = Math.Clamp(value, 1, HighestFrameRate);
    }

    /// <summary>Ends the program after this frame, like the window's close button or a signal.</summary>
    public static void Quit() => (WantsToQuit, WantsToRestart) = (true, false);

    /// <summary>Like <see cref="Quit"/>, but then starts the game again in the same window.</summary>
    /// <param name="scene">The scene to start with; null for the game's own.</param>
    public static void Restart(string? scene = null)
    {
        if (!WantsToQuit) (WantsToQuit, WantsToRestart, NextScene) = (true, true, scene);
    }

    internal static void SetFocus(bool focus)
    {
        if (_hasFocus == focus) return;
        _hasFocus = focus;
        if (!focus) Devices.ReleaseAll();
        Tell(Callbacks.Focused, focus);
        Settle();
    }

    internal static void SetMinimised(bool minimised)
    {
        _isMinimised = minimised;
        Settle();
    }

    // Losing the focus and then being minimised is a single pause.
    static void Settle()
    {
        var pause = !_hasFocus || _isMinimised;
        if (pause == IsPaused) return;
        IsPaused = pause;
        Tell(Callbacks.Paused, pause);
        if (pause) Tell(Persisting);
    }

    /// <summary>Calls the paused and quitting callbacks, and then destroys the scenes, the kept objects and the assets.</summary>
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
