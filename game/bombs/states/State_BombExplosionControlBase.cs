namespace Blastrix;

/// <summary>The base of every state that decides when and where its bomb explodes.</summary>
public class State_BombExplosionControlBase : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Bomb> _bombData = new();
    [Authored, Resolved] DSGetter<DS_BlastrixUsable> _usableItem = new();
    [Authored, Resolved] DSGetter<IBlastrixBombExplodeService> _explodeService = new();
    [Authored, Resolved] DSVarGetter<BombAttributes> _bombAttributes = new();
    [Authored] bool _explodeOnEnter;
    /// <summary>If true, a bomb that explodes on entry finishes right away.</summary>
    [Authored] bool _deActivateAfterExplosion = true;
    /// <summary>Stopped on exit.</summary>
    protected Routine? _routine;

    public DS_Bomb Bomb => _bombData.Required;
    public DS_BlastrixUsable UsableItem => _usableItem.Required;
    public IBlastrixBombExplodeService ExplodeService => _explodeService.Required;
    public BombAttributes BombAttributes => _bombAttributes.Value;
    public float BlastrixPower => IsRunning || IsFinished ? ExplodeService.BlastrixPower : 1;
    public float BlastrixRadiusMultiplier => IsRunning ? ExplodeService.BlastrixRadiusMultiplier : 1;
    public BombProperties GetBombProperties() => ExplodeService.GetBombProperties();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!_explodeOnEnter) return;
        Explode();
        if (_deActivateAfterExplosion) Actor.CheckoutFinished("Explosion");
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_routine);
    }

    /// <summary>
    /// Explodes after the bomb's own delay and the extra one, at the given position or wherever the bomb is by then.
    /// If the bomb stops during the delay, it neither explodes nor finishes the state.
    /// </summary>
    /// <param name="radiusMultiplier">Applies to this explosion only.</param>
    public virtual ExplosionSignalArgs Explode(float extraDelay = 0, bool finishAfterExplosion = true, Vector3? customPosition = null,
        Action? onExplosionEnded = null, bool shakeScreen = true, bool isUrgent = false, float radiusMultiplier = 1) =>
        ExplodeService.Explode(extraDelay, customPosition, () =>
        {
            onExplosionEnded?.Invoke();
            if (finishAfterExplosion) FinishIfNot();
        }, shakeScreen, isUrgent, radiusMultiplier);
}

/// <summary>The base of every state that reacts to its bomb's explosions while it runs.</summary>
public abstract class State_BombExplosionExtraBase : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixUsable> _bombDataset = new();

    public DS_BlastrixUsable UsableData => _bombDataset.Required;

    /// <summary>
    /// A blast's result can arrive after the state has exited, even after the pooled bomb was thrown again. Override this to
    /// drop such results.
    /// </summary>
    protected virtual bool IgnoresLateResults => false;

    protected override void OnEnter()
    {
        base.OnEnter();
        UsableData.onExploded += OnExploded;
        UntilExit(() => UsableData.onExploded -= OnExploded);
        var entry = Entry;
        UsableData.onExplosionCalculated += OnResult;
        UntilExit(() => UsableData.onExplosionCalculated -= OnResult);

        void OnResult(ExplosionCalculatedArgs explosion)
        {
            if (entry == Entry || !IgnoresLateResults) OnExplosionCalculated(explosion);
        }
    }

    /// <summary>Called with the result once the blast has been applied.</summary>
    protected abstract void OnExplosionCalculated(ExplosionCalculatedArgs explosion);
    /// <summary>Called just before the bomb requests its blast.</summary>
    protected abstract void OnExploded(ExplosionSignalArgs explosion);
}
