namespace Engine.Tests;

/// <summary>A headless game that keeps quiet and notes the errors it meets.</summary>
public abstract class GameTest : IDisposable
{
    protected readonly HeadlessHost game = new();
    protected readonly List<string> errors = [];

    protected GameTest()
    {
        Log.ToConsole = false;
        Log.Written += entry => { if (entry.Kind is LogKind.Error or LogKind.Exception) errors.Add(entry.Message); };
    }

    public virtual void Dispose() => game.Dispose();
}
