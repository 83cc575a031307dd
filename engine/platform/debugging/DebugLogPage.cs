namespace Engine;

/// <summary>The page of the developer options with the end of the log.</summary>
public sealed class DebugLogPage : Component
{
    [Authored] Transform _lines = null!;
    [Authored] Label _line = null!;

    protected internal override void WhenEnabled()
    {
        foreach (var line in _lines.Children.ToArray()) Objects.DestroyNow(line.sceneObject);
        foreach (var (message, _, kind, _) in Log.Recent) Objects.Clone(_line, _lines).Text = kind == LogKind.Log ? message : $"{kind}: {message}";
    }
}
