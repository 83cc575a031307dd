namespace Engine.Tests;

/// <summary>A test with a headless game.</summary>
public abstract class GameTest : IDisposable
{
    protected readonly HeadlessHost game = new();

    /// <summary>The errors logged so far. Each fails the test unless <see cref="ExpectError"/> names it.</summary>
    protected readonly List<string> errors = [];

    protected GameTest() => Log.Written += entry => { if (entry.IsError) errors.Add(entry.Message); };

    public virtual void Dispose()
    {
        game.Dispose();
        CheckLoggedErrors();
    }
}
