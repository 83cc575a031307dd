namespace Norvane;

/// <summary>A panel actor that receives its group's open and close commands itself, and can run a state while it is closed.</summary>
public abstract class CommandedPanelActor<TToggleable> : PanelActor<TToggleable> where TToggleable : DS_ToggleableBaseImplementation, new()
{
    [Authored] protected EventField _openIfNot = new();
    [Authored] protected EventField _closeIfNot = new();
    [Authored] StateField _invisible = StateField.Optional();

    protected override IEnumerable<StateField> States => [.. base.States, _invisible];

    protected override void OnBegin()
    {
        base.OnBegin();
        if (!IsRunning) return;
        _openIfNot.Register(this, OnOpenRequested);
        _closeIfNot.Register(this, OnCloseRequested);
    }

    protected override void OnStop()
    {
        _openIfNot.Unregister(this, OnOpenRequested);
        _closeIfNot.Unregister(this, OnCloseRequested);
        base.OnStop();
    }

    public void OnOpenRequested(EventArgs args) => _toggleableData.OpenIfNot(args);
    public void OnCloseRequested(EventArgs args) => _toggleableData.CloseIfNot(args);

    protected override void UpdateFlagStates()
    {
        base.UpdateFlagStates();
        RunWhile(_invisible, !_toggleableData.IsVisible);
    }
}
