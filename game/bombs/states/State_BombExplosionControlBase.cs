namespace Blastrix;

/// <summary>The base of every state that decides when and where its bomb explodes.</summary>
public class State_BombExplosionControlBase : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Bomb> _bombData = new();
    [Authored, Resolved] DSGetter<DS_BlastrixUsable> _usableItem = new();
    [Authored, Resolved] DSGetter<IBlastrixBombExplodeService> _explodeService = new();
    [Authored, Resolved] DSVarGetter<BombAttributes> _bombAttributes = new();
    [Authored] bool _explodeOnEnter;
    /// <summary>Whether a bomb that explodes on entry is done with that.</summary>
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
    /// Explodes after the bomb's own delay and the extra one, at the given place or where the bomb is by then. The state is
    /// finished with the explosion if it should be; both don't come if the bomb stops before.
    /// </summary>
    /// <param name="radiusMultiplier">Of this explosion alone.</param>
    public virtual ExplosionSignalArgs Explode(float extraDelay = 0, bool finishAfterExplosion = true, Vector3? customPosition = null,
        Action? onExplosionEnded = null, bool shakeScreen = true, bool isUrgent = false, float radiusMultiplier = 1) =>
        ExplodeService.Explode(extraDelay, customPosition, () =>
        {
            onExplosionEnded?.Invoke();
            if (finishAfterExplosion) FinishIfNot();
        }, shakeScreen, isUrgent, radiusMultiplier);
}

/// <summary>The base of every state that answers its bomb's explosions while it runs.</summary>
public abstract class State_BombExplosionExtraBase : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixUsable> _bombDataset = new();

    public DS_BlastrixUsable UsableData => _bombDataset.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        UsableData.onExploded += OnExploded;
        UntilExit(() => UsableData.onExploded -= OnExploded);
        UsableData.onExplosionCalculated += OnExplosionCalculated;
        UntilExit(() => UsableData.onExplosionCalculated -= OnExplosionCalculated);
    }

    /// <summary>The blast is over, and this is what it did.</summary>
    protected abstract void OnExplosionCalculated(ExplosionCalculatedArgs explosion);
    /// <summary>The bomb is about to ask for its blast.</summary>
    protected abstract void OnExploded(ExplosionSignalArgs explosion);
}
