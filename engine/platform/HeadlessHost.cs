namespace Engine;

/// <summary>
/// Runs the game loop without a window, as a <see cref="Simulation"/> whose clock the caller controls. Each host starts with all static
/// state reset and an empty, temporary save folder.
/// </summary>
public sealed class HeadlessHost : IDisposable
{
    public const float FrameTime = 1 / 60f;

    readonly ScratchFolder _saves = new();

    public HeadlessHost()
    {
        Statics.Reset();
        MainThread.Claim();
        Device.UseInvariantCulture();
        Simulation.Begin();
        Folders.Persistent = _saves.Path;
    }

    /// <summary>Runs this many frames of the given length.</summary>
    public void Frames(int count = 1, float seconds = FrameTime)
    {
        for (; count > 0; count--) Loop.RunFrame(seconds);
    }

    /// <summary>Runs frames until this many seconds of real time have passed.</summary>
    public void Seconds(float seconds)
    {
        for (var left = seconds; left > 1e-4f; left -= FrameTime) Loop.RunFrame(Math.Min(left, FrameTime));
    }

    /// <summary>Runs frames until the condition is true. Returns false if that takes too long.</summary>
    public bool Until(Func<bool> condition, float atMost = 10)
    {
        for (var left = atMost; left > 0 && !condition(); left -= FrameTime) Loop.RunFrame(FrameTime);
        return condition();
    }

    public void SetFocus(bool focus) => App.SetFocus(focus);
    public void SetMinimised(bool minimised) => App.SetMinimised(minimised);
    public void ResizeWindow(int width, int height) => Screen.Resize(width, height);

    /// <summary>Ends the program as if the window was closed.</summary>
    public void Quit() => App.Shutdown();

    public void Dispose()
    {
        Scenes.RemoveAll();
        Statics.Reset();
        _saves.Dispose();
    }
}
