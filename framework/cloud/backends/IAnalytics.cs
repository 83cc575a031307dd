namespace Norvane;

/// <summary>Takes note of what happens in the game, as far as the player has agreed to it.</summary>
public interface IAnalytics
{
    /// <summary>After a silence of this length, the next event begins a new session.</summary>
    TimeSpan SessionTimeout { get; set; }

    /// <summary>Begins the first session of a run of the program.</summary>
    void Begin();
    /// <summary>Stands beside every event from now on, to tell groups of players apart.</summary>
    void SetProperty(string name, string value);
    void Write(string happening, params ReadOnlySpan<(string Name, object Value)> details);
}
