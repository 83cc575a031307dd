/*
 * Holds two reactions to a bomb's explosion: one raises a damage event, the other plays a sound.
 * Both act in OnExploded, leave the calculated result unused, and finish as soon as they have
 * acted.
 */
namespace Blastrix;

/// <summary>Damages everything near the bomb when it explodes.</summary>
[Toolkit]
public class DamageOnExplosionState : State_BombExplosionExtraBase
{
    [Authored, Resolved] DSGetter<DamagerDataset> _damagerDataset = new();
    [Authored, Resolved] DSGetter<GlobalDamagerDataset> _globalDamagerDataset = new();
    [Authored] EventField<GlobalDamageArgs> _damageEvent = new();

    protected override void OnExplosionCalculated(ExplosionCalculatedArgs explosion) { }

    protected override void OnExploded(ExplosionSignalArgs explosion)
    {
        var (damager, area) = (_damagerDataset.Required, _globalDamagerDataset.Required);
        // The damaged area is either the authored collider or a circle of DamageRadius around the
        // bomb; the blast's own radius is not used.
        _damageEvent.Raise(Actor, area.UseCollider
            ? new(damager.Damage, area.DamageDelay, damager.DamageBlueprint!, Actor.FinalUser, Actor, area.OverlapCollider!)
            : new(damager.Damage, area.DamageDelay, damager.DamageBlueprint!, Actor.FinalUser, Actor, Actor.MovementTransform.Position,
                area.DamageRadius));
        FinishIfNot();
    }
}

/// <summary>Plays the explosion's sound, louder for larger blasts.</summary>
public class BombExplosionSoundState : State_BombExplosionExtraBase
{
    const float MinRadius = 0.05f;

    [Authored] DSGetter<BrixSoundDataSet> _explosionSoundDataSet = new();
    [Authored] float _volumeScale = 1;

    protected override void OnEnter()
    {
        base.OnEnter();
        // This getter lacks the Resolved attribute, so it is looked up here before OnExploded
        // reads it.
        _explosionSoundDataSet.GetDataSet(Actor);
    }

    protected override void OnExplosionCalculated(ExplosionCalculatedArgs explosion) { }

    protected override void OnExploded(ExplosionSignalArgs explosion)
    {
        // With a scale of 2, a radius of 3 gives 6, and a radius of 0 still gives 0.1.
        _explosionSoundDataSet.Required.PlayRandom(MathF.Max(explosion.ExplosionRadius, MinRadius) * _volumeScale);
        FinishIfNot();
    }
}
