/*
 * Holds the life state of an actor as plain flags and announces changes to them. The two triggers
 * go through Pull, which raises events only when a trigger goes from false to true; the state
 * flags go through Change, which raises them for a change in either direction. Both store the new
 * value first, then raise the specific event and then onLivingDataChanged. No flag sets or clears
 * another, so callers must move an actor through its states themselves.
 */
namespace Norvane;

/// <summary>Whether an actor is alive, dying, dead or reviving, and requests to change that.</summary>
public interface ILivingDataSet : IDataSet
{
    bool ShouldDieTrigger { get; set; }
    bool IsDead { get; set; }
    bool IsDying { get; set; }
    bool ShouldReviveTrigger { get; set; }
    bool IsAlive { get; }
    bool IsReviving { get; set; }
    event Action<IDataSetContext?, bool, bool> onIsDeadChanged;
    event Action<IDataSetContext?, bool, bool> onIsDyingChanged;
    event Action<IDataSetContext?, bool, bool> onIsRevivingChanged;
    event Action<IDataSetContext?> onShouldReviveTrigger;
    event Action<IDataSetContext?> onShouldDieTrigger;
    event Action onIsDied;
    event Action<ILivingDataSet> onLivingDataChanged;
}

/// <summary>Stores the flags; state machines react to them. Can also be looked up as <see cref="ILivingDataSet"/>.</summary>
public class LivingDataSet : DataSet, ILivingDataSet
{
    bool _shouldDieTrigger, _isDead, _isDying, _shouldReviveTrigger, _isReviving;

    public event Action<IDataSetContext?>? onShouldDieTrigger;
    public event Action<IDataSetContext?, bool, bool>? onIsDeadChanged;
    public event Action<IDataSetContext?, bool, bool>? onIsDyingChanged;
    /// <summary>Raised whenever the actor is set to dead, even if it already was.</summary>
    public event Action? onIsDied;
    public event Action<ILivingDataSet>? onLivingDataChanged;
    public event Action<IDataSetContext?>? onShouldReviveTrigger;
    public event Action<IDataSetContext?, bool, bool>? onIsRevivingChanged;

    public bool ShouldDieTrigger { get => _shouldDieTrigger; set => Pull(ref _shouldDieTrigger, value, onShouldDieTrigger); }
    public bool ShouldReviveTrigger { get => _shouldReviveTrigger; set => Pull(ref _shouldReviveTrigger, value, onShouldReviveTrigger); }
    public bool IsDying { get => _isDying; set => Change(ref _isDying, value, onIsDyingChanged); }
    public bool IsReviving { get => _isReviving; set => Change(ref _isReviving, value, onIsRevivingChanged); }

    public bool IsDead
    {
        get => _isDead;
        set
        {
            Change(ref _isDead, value, onIsDeadChanged);
            // Tests the field and not the assigned value, because a listener of onIsDeadChanged
            // may already have set the flag back.
            if (_isDead) onIsDied?.Invoke();
        }
    }

    /// <summary>A dying actor still counts as alive.</summary>
    public bool IsAlive => !(_isDead || _shouldDieTrigger || _shouldReviveTrigger || _isReviving);

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<ILivingDataSet>(context);
    }

    /// <summary>
    /// A trigger stays set until someone assigns false, which raises nothing; until then, setting
    /// it to true again is ignored too. Example: assigning true, true, false, true raises the
    /// events twice.
    /// </summary>
    void Pull(ref bool trigger, bool value, Action<IDataSetContext?>? pulled)
    {
        var isNew = value && !trigger;
        trigger = value;
        if (!isNew) return;
        pulled?.Invoke(Context);
        onLivingDataChanged?.Invoke(this);
    }

    /// <summary>
    /// The event gets the old value before the new one. Assigning the same value raises nothing.
    /// </summary>
    void Change(ref bool flag, bool value, Action<IDataSetContext?, bool, bool>? changed)
    {
        var old = flag;
        flag = value;
        if (old == value) return;
        changed?.Invoke(Context, old, value);
        onLivingDataChanged?.Invoke(this);
    }
}
