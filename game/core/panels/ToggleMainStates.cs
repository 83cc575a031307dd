namespace Blastrix;

/// <summary>On click, raises an event that names a panel by its key or by its actor.</summary>
[Toolkit]
public class ButtonToggleEventState : EnButtonOwnerBaseState
{
    [Authored] EventField<GenericKey> _toggleMainEventGK = new() { IsOptional = true };
    [Authored] EventField<Actor> _toggleMainEvent = new() { IsOptional = true };
    [Authored] GenericKey? _toggleAbleMainGK;
    [Authored] ToggleableActor? _toggleableMain;

    protected override void OnButtonClicked()
    {
        if (_toggleAbleMainGK.IsAlive()) _toggleMainEventGK.Raise(Actor, _toggleAbleMainGK);
        else if (_toggleableMain.IsAlive()) _toggleMainEvent.Raise(Actor, _toggleableMain);
    }
}

/// <summary>On click, toggles a panel and finishes. A request for a panel given as an actor only opens it.</summary>
[Toolkit]
public class ButtonToggleMainState : EnButtonOwnerBaseState
{
    /// <summary>If true, sends a request to the panel's group instead of toggling the panel directly.</summary>
    [Authored] bool _useEvent;
    [Authored] GenericKey? _toggleAbleMainGK;
    [Authored] Actor? _toggleableMain;

    protected override void OnButtonClicked()
    {
        if (!_useEvent) _toggleableMain!.TogglePanel();
        else if (_toggleAbleMainGK.IsAlive()) ToggleableRequestProvider.Toggle(_toggleAbleMainGK);
        else if (_toggleableMain.IsAlive()) ToggleableRequestProvider.OpenToggleable(_toggleableMain.ActorID);
        FinishIfNot();
    }
}

/// <summary>Toggles a panel after a delay in real time, then finishes.</summary>
[Toolkit]
public class State_TimedToggleMain : MonoStateComponent
{
    [Authored] float _delay;
    /// <summary>If true, sends a request to the panel's group instead of toggling the panel directly.</summary>
    [Authored] bool _useToggleEvent = true;
    [Authored] GenericKey? _toggleAbleMainGK;
    [Authored] Actor? _toggleableMain;
    Routine? _routine;

    protected override void OnEnter()
    {
        base.OnEnter();
        this.StartCleanRoutine(ToggleLater(), ref _routine);
        UntilExit(() => this.StopRoutineIfNotNull(ref _routine));
    }

    IEnumerator ToggleLater()
    {
        yield return Wait.RealSeconds(_delay);
        if (!_useToggleEvent) _toggleableMain!.TogglePanel();
        else if (_toggleAbleMainGK.IsAlive()) ToggleableRequestProvider.Toggle(_toggleAbleMainGK);
        else if (_toggleableMain.IsAlive()) ToggleableRequestProvider.Toggle(_toggleableMain.ActorID);
        FinishIfNot();
    }
}

file static class PanelToggling
{
    public static void TogglePanel(this Actor actor)
    {
        var panel = actor.GetDataSet<DS_IToggleable>();
        if (panel.IsOpened) panel.CloseIfNot(default);
        else panel.OpenIfNot(default);
    }
}
