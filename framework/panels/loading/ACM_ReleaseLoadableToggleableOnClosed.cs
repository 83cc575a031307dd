namespace Norvane;

/// <summary>Keeps a loaded panel until it has closed, so that releasing it does not remove it from the screen at once.</summary>
public class ACM_ReleaseLoadableToggleableOnClosed : ActorBehaviour
{
    /// <summary>
    /// If false, it is only kept after it has been opened. A preloaded panel that is never opened is then removed with its last requester.
    /// </summary>
    [Authored] bool _holdsBeforeOpening = true;
    DS_IToggleable? _toggleable;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _toggleable = Actor.GetDataSet<DS_IToggleable>();
        _toggleable.onBeginOpening += OnBeginOpening;
        if (_toggleable.IsVisible) OnBeginOpening(_toggleable);
        else if (_holdsBeforeOpening) Hold();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        Leave();
    }

    protected override void OnUnregisterActor() => Leave();

    void OnBeginOpening(DS_IToggleable panel)
    {
        Hold();
        // Subscribe as late as possible, so that the group gets the event before the panel is unloaded.
        panel.onClosed -= OnClosed;
        panel.onClosed += OnClosed;
    }

    void OnClosed(DS_IToggleable panel)
    {
        if (!panel.IsClosed) return; // an earlier listener has reopened it
        panel.onClosed -= OnClosed;
        Release();
    }

    void Leave()
    {
        if (_toggleable is not { } panel) return;
        _toggleable = null;
        panel.onClosed -= OnClosed;
        panel.onBeginOpening -= OnBeginOpening;
        Release();
    }

    void Hold()
    {
        if (GlobalServices.TryGetService<IToggleableProvideService>(out var panels)) panels.PrepareToggleable(Actor.ActorID, this, null);
    }

    void Release()
    {
        if (Actor is not null && GlobalServices.TryGetService<IToggleableProvideService>(out var panels))
            panels.ReleaseToggleable(Actor.ActorID, this, null);
    }
}
