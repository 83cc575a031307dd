/*
 * Passes entry and exit on to a referenced component state, and reports its own finish when that
 * target finishes.
 */
namespace Norvane;

/// <summary>Forwards to a state on another object. Finishes immediately if there is none.</summary>
public class RedirectedState : InitializedMonoStateComponent
{
    [Authored("state")] MonoStateComponent? _monoState;

    public bool IsNull => !_monoState.IsAlive();

    protected override void OnInitialize(ISOPool? pool) => _monoState?.TryInitializeIfInitializedSubState(pool);

    protected override void OnEnter()
    {
        if (IsNull)
        {
            FinishIfNot();
            return;
        }
        // Subscribed before entering, so that a target which finishes during its own entry is
        // still heard.
        _monoState!.onStateFinish += OnTargetFinished;
        _monoState.CheckoutEnter(Actor);
    }

    protected override void OnExit()
    {
        // The target can disappear while this state runs, which leaves nothing to exit.
        if (IsNull) return;
        _monoState!.CheckoutExit();
        _monoState.onStateFinish -= OnTargetFinished;
    }

    void OnTargetFinished(IActorState state) => FinishIfNot();
}
