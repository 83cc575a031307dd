/*
 * Drives a second actor from this state: entry initializes and begins it, and exit stops it if so
 * configured.
 */
namespace Blastrix;

/// <summary>Runs another actor while the state is active.</summary>
public class EnBeginActorState : MonoStateComponent
{
    [Authored] DSVarGetter<Actor> _actor = DSVarGetter<Actor>.SingleGlobal();
    [Authored] Actor? _direct;
    [Authored] bool _useDirect = true;
    [Authored] bool _stopOnExit = true;
    [Authored] bool _setAsUser;

    public Actor Used => _useDirect ? _direct! : _actor.Value;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (!_direct.IsAlive()) _actor.Get(null);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Used.InitializeIfNot();
        // Set before the begin, so that the other actor already has its user when it starts.
        if (_setAsUser) Used.UserActor = Actor;
        Used.BeginIfNot();
        // Finishing does not stop the other actor; only the exit does.
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_stopOnExit) Used.StopIfNot();
    }
}
