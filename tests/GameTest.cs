namespace Engine.Tests;

/// <summary>Base class for tests with a headless game.</summary>
public abstract class GameTest : IDisposable
{
    protected readonly HeadlessHost game = new();

    /// <summary>The errors logged so far. Each one fails the test unless <see cref="ExpectError"/> allows it.</summary>
    protected readonly List<string> errors = [];

    protected GameTest() => Log.Written += entry => { if (entry.IsError) errors.Add(entry.Message); };

    public virtual void Dispose()
    {
        game.Dispose();
        CheckLoggedErrors();
    }
}
