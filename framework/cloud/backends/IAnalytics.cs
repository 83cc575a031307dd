namespace Norvane;

/// <summary>Records named events with parameters, as far as the player has agreed.</summary>
public interface IAnalytics
{
    /// <summary>After this time without an event, the next one starts a new session.</summary>
    TimeSpan SessionTimeout { get; set; }

    bool HasBegun { get; }
    /// <summary>Starts the first session of the program. Further calls do nothing.</summary>
    void Begin();
    /// <summary>Added to every event from now on, to distinguish groups of players.</summary>
    void SetProperty(string name, string value);
    void Write(string happening, params ReadOnlySpan<(string Name, object Value)> details);
}
