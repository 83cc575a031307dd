namespace Blastrix;

/// <summary>A blast pushes a body, the harder the further its bomb was aimed to a side.</summary>
public class State_AddDirectionalForceOnExploded : State_BombExplosionExtraBase
{
    [Authored, Resolved] DSGetter<DS_Bomb> _bombData = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _rigidbodyDataset = new();
    /// <summary>From where the bomb was aimed to the push, for each axis.</summary>
    [Authored] AnimationCurve _xForceCurve = new();
    [Authored] AnimationCurve _yForceCurve = new();

    protected Body? Rigidbody => _rigidbodyDataset.Required.Rigidbody;
    protected BasePhysicsDataSet Pushed => _rigidbodyDataset.Required;

    /// <summary>Whether nobody has to wait for the push.</summary>
    protected virtual bool FinishOnEnter => true;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (FinishOnEnter) FinishIfNot();
    }

    protected override void OnExploded(ExplosionSignalArgs explosion) { }
    protected override void OnExplosionCalculated(ExplosionCalculatedArgs explosion) => Push(_bombData.Required.SpawnedDirection.XY()).Forget(this);

    protected virtual Vector2 CalculateForce(Vector2 direction) => new(_xForceCurve.Evaluate(direction.X), _yForceCurve.Evaluate(direction.Y));
    protected virtual Task AfterForceApplied() => Task.CompletedTask;

    // The ground needs two steps until what was cut no longer holds the body.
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
            // Whatever went wrong, the bomb must not stay for ever.
            if (entry == Entry) FinishIfNot();
        }
    }
}
