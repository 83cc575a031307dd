namespace Blastrix;

/// <summary>Interrupts later tasks once for each damage effect, and can refuse the damage while it is active.</summary>
[Toolkit]
public class BT_GetDamagedCondition : ConditionTask, IEffectApplierHandler
{
    public DSGetter<EffectApplyAbleDataset> EffectApplyAble = new();
    public GenericKey DamageKey;
    public bool BlockDamage;
    bool _isHitPending, _wasHit;

    protected override void WhenTreeStarted() => _isHitPending = false;

    protected override void WhenStarted()
    {
        if (EffectApplyAble.TryGetDataSet(this.TreeActor(), out var effects)) effects.ActiveHandlers.Add(this);
    }

    protected override TaskResult Tick()
    {
        if (IsRechecking) (_wasHit, _isHitPending) = (_isHitPending, false);
        return SuccessIf(_wasHit);
    }

    protected override void WhenBranchLeft()
    {
        _wasHit = false;
        EffectApplyAble.Data?.ActiveHandlers.Remove(this);
    }

    public bool HandleEffect(IActor effectActor)
    {
        if (!effectActor.HasTag(DamageKey)) return true;
        _isHitPending = true;
        return !BlockDamage;
    }
}

/// <summary>Succeeds once after an effect has been added to the tree's actor since the task started.</summary>
[Toolkit]
public class BT_IsActorDamaged : ConditionTask
{
    readonly Action<IActor> _onEffectAdded;
    EffectApplyAbleDataset? _effects;
    bool _isDamaged, _hasAnswered;

    public BT_IsActorDamaged() => _onEffectAdded = _ => _isDamaged = true;

    protected virtual IActor? Watched => this.TreeActor();

    protected override void WhenStarted()
    {
        _isDamaged = _hasAnswered = false;
        _effects = Watched?.TryGetDataSet<EffectApplyAbleDataset>();
        _effects?.onEffectAdded += _onEffectAdded;
    }

    protected override TaskResult Tick()
    {
        if (!_isDamaged || _hasAnswered) return TaskResult.Failure;
        _hasAnswered = true;
        return TaskResult.Success;
    }

    // Unsubscribe here, not when the task ends: it ends in the tick in which it starts, before an effect can arrive.
    protected override void WhenBranchLeft() => _effects?.onEffectAdded -= _onEffectAdded;
}

/// <summary>Checks the enemy that uses the tree's actor instead.</summary>
[Toolkit]
public class BT_IsOwnerDamaged : BT_IsActorDamaged
{
    protected override IActor? Watched => this.Owner();
}
