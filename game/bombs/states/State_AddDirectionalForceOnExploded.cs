namespace Blastrix;

/// <summary>Pushes a body after the blast. The force depends on the direction in which the bomb was aimed.</summary>
public class State_AddDirectionalForceOnExploded : State_BombExplosionExtraBase
{
    [Authored, Resolved] DSGetter<DS_Bomb> _bombData = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _rigidbodyDataset = new();
    /// <summary>Maps the aim direction to the impulse, one curve for each axis.</summary>
    [Authored] AnimationCurve _xForceCurve = new();
    [Authored] AnimationCurve _yForceCurve = new();

    protected Body? Rigidbody => _rigidbodyDataset.Required.Rigidbody;
    protected BasePhysicsDataSet Pushed => _rigidbodyDataset.Required;

    /// <summary>True to finish on entry; false to finish only after the push.</summary>
    protected virtual bool FinishOnEnter => true;
    protected override bool IgnoresLateResults => true;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (FinishOnEnter) FinishIfNot();
    }

    protected override void OnExploded(ExplosionSignalArgs explosion) { }
    protected override void OnExplosionCalculated(ExplosionCalculatedArgs explosion) =>
        Push(_bombData.Required.SpawnedDirection.XY()).Forget(this);

    protected virtual Vector2 CalculateForce(Vector2 direction) =>
        new(_xForceCurve.Evaluate(direction.X), _yForceCurve.Evaluate(direction.Y));
    protected virtual Task AfterForceApplied() => Task.CompletedTask;

    // Waits two physics steps, so that the ground that was cut away no longer blocks the body.
    async Task Push(Vector2 direction)
    {
        var entry = Entry;
        await Wait.Step;
        await Wait.Step;
        if (entry != Entry) return;
        try
        {
            Rigidbody!.AddForce(CalculateForce(direction), ForceMode.Impulse);
            await AfterForceApplied();
        }
        finally
        {
            // Finish even after an exception, or the bomb never returns to its pool.
            if (entry == Entry) FinishIfNot();
        }
    }
}
