/*
 * Explodes a bomb when one of two signals arrives, or when a random delay runs out. The plain
 * signal uses the base class's Explode, while the one with properties builds its own explosion.
 * Both handlers are registered on entry and removed on exit, or after the first signal if
 * _explodeOnce is set.
 */
namespace Blastrix;

/// <summary>Explodes the bomb on an event.</summary>
public class EventTriggeredBombExplosionState : State_BombExplosionControlBase
{
    [Authored] protected EventField _explodeSignal = new();
    /// <summary>Explodes it at once, with the properties in the event instead of those of the unit and the depth.</summary>
    [Authored] EventField<BombProperties> _explodeSignalWithProperties = new();
    [Authored] bool _explodeOnce;
    [Authored] bool _finishAfterExplosion = true;

    protected override void OnEnter()
    {
        var entry = Entry;
        base.OnEnter();
        // If Entry changed during base.OnEnter, this entry is over, and registering now would
        // leave handlers behind.
        if (entry != Entry) return;
        _explodeSignal.Register(Actor, OnExplodeSignal);
        _explodeSignalWithProperties.Register(Actor, OnExplodeSignal);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopListening();
    }

    void OnExplodeSignal(EventArgs args)
    {
        Explode(finishAfterExplosion: _finishAfterExplosion);
        if (_explodeOnce) StopListening();
    }

    void OnExplodeSignal(EventArgs args, BombProperties properties)
    {
        // Only the shake multiplier and the damage blueprint come from the event; radius and
        // damage come from BombAttributes.
        var explosion = new ExplosionSignalArgs(Actor.MovementTransform.Position, BombAttributes.Radius, Bomb.ExplosionShapeIndex,
            Bomb.ExplosionColor, Chance.Range(0f, 360f), UsableItem.onExplosionCalculated, properties.ScreenShakeMultiplier,
            damageBlueprint: properties.DamageBlueprint, damage: BombAttributes.Damage, originalExplosionRadius: BombAttributes.Radius);
        // Listeners hear of the blast before the service starts to work on it.
        UsableItem.onExploded.InvokeSafe(explosion);
        ExplodeService.Explode(explosion);
        if (_explodeOnce) StopListening();
        FinishIfNot();
    }

    void StopListening()
    {
        _explodeSignal.Unregister(Actor, OnExplodeSignal);
        _explodeSignalWithProperties.Unregister(Actor, OnExplodeSignal);
    }
}

/// <summary>Explodes the bomb after a random delay, or earlier on an event.</summary>
[Toolkit]
public class RandomDelayedBombExplosionState : EventTriggeredBombExplosionState
{
    [Authored] float _minDelay;
    [Authored] float _maxDelay;

    protected override void OnEnter()
    {
        var entry = Entry;
        base.OnEnter();
        // The signals stay registered during the wait, so one can explode the bomb before the
        // timer does.
        if (entry == Entry) _routine = StartRoutine(ExplodeLater());
    }

    IEnumerator ExplodeLater()
    {
        yield return Wait.Seconds(Chance.Range(_minDelay, _maxDelay));
        Explode();
    }
}
