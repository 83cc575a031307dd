/*
 * Holds separate reactions to the unit's health: an upgrade hint, a warning on the health bar, a
 * vibration and the end of the run. They share no data; each starts listening or starts its
 * routine on entry, and undoes that on exit.
 */
namespace Blastrix;

/// <summary>
/// Recommends a better skin when the unit's health first drops below a threshold.
/// </summary>
public class UpgradeShellNotificationControlState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IAttributeModificationHandler> _damageAbleDataset = new();
    [Authored] EventField<string> _textNotificationEvent = new();
    [Authored] float _notificationHP;

    protected override void OnEnter()
    {
        base.OnEnter();
        _damageAbleDataset.Required.onModificationApplied += OnModificationApplied;
        UntilExit(StopListening);
    }

    void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        // Passes only when the threshold is crossed downwards. With 30, a change from 30 to 29
        // passes, while 25 to 20 does not, since health was already below.
        if (change.NewValue >= _notificationHP || change.OldValue < _notificationHP) return;
        // Limits the hint to one per entry. The second call on exit does no harm, as removing an
        // absent handler has no effect.
        StopListening();
        _textNotificationEvent.Raise(Actor, "Shell Upgrade Needed!");
    }

    void StopListening() => _damageAbleDataset.Required.onModificationApplied -= OnModificationApplied;
}

/// <summary>Keeps the health bar visible while health is very low: red, with a heartbeat animation.</summary>
public class State_LowHealthWarning : MonoStateComponent
{
    static readonly Wait _beat = Wait.Seconds(0.8f);

    [Authored] EventField<IActor> _showBar = new();
    [Authored] Actor _healthBar;
    [Authored] SpriteRenderer _fill;
    [Authored] Color _warningColor;

    protected override void OnEnter()
    {
        base.OnEnter();
        // The colour before the warning, which is put back on exit.
        var soundColor = _fill.Color;
        _fill.Color = _warningColor;
        // The renderer may already be destroyed when the state exits, hence the null check.
        UntilExit(() => _fill.OrNull()?.Color = soundColor);
        StartRoutine(Beat());
        UntilExit(StopAllRoutines);
    }

    IEnumerator Beat()
    {
        // Has no end of its own; StopAllRoutines on exit stops it.
        while (true)
        {
            // Waiting comes first, so the first beat follows 0.8 seconds after entry.
            yield return _beat;
            _showBar.Raise(Actor, _healthBar);
            // Reuses the trigger that Actor_HealthBar sets for a gain in health.
            _healthBar.GetDataSet<DS_HealthBar>().Animator?.SetTrigger("Increase");
        }
    }
}

/// <summary>
/// Plays the heavy preset for each loss, however small; gains and unchanged values are silent.
/// </summary>
public class State_VibrateOnDamage : AttributeHandleOwnerState
{
    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => true;

    protected override void OnAttributeChanged(IActor? actor, float oldValue, float newValue)
    {
        if (oldValue > newValue) BlastrixHaptic.PlayPreset(BlastrixHapticType.Heavy);
    }
}

/// <summary>Ends the run after the unit's death animation.</summary>
public class State_RebaseOnDeath : MonoStateComponent
{
    [Authored] EventField<DamageAbleActorDiedArgs> _died = new();
    /// <summary>Raised at once, so that bombs stop firing.</summary>
    [Authored] EventField _playerDied = new();
    [Authored] EventField _rebaseRequested = new();
    [Authored] float _delay = 2.8f;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_died, (_, _) => StartRoutine(GoHome()));
        // Leaving the state during the delay cancels the pending request to go home.
        UntilExit(StopAllRoutines);
    }

    IEnumerator GoHome()
    {
        _playerDied.Raise(Actor);
        yield return Wait.Seconds(_delay);
        _rebaseRequested.Raise(Actor);
    }
}
