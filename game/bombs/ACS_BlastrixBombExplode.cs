/*
 * Works out a bomb's blast and raises it as a signal on the actor. OnServiceBegin must run first:
 * it resolves the data sets and writes the attributes of the bomb's level, which the radius and
 * damage are read from. Explode calculates the blast through Create, then raises it at once or
 * from a routine after the delay. Both ways end in Raise, which informs the usable item, the
 * signal's listeners and the caller in turn.
 */
namespace Blastrix;

/// <summary>
/// Explodes a bomb, with a strength that depends on its level, the unit and the depth. All explosions of bombs go through here, including
/// those of special bombs.
/// </summary>
public class ACS_BlastrixBombExplode : ActorMonoService<IBlastrixBombExplodeService>, IBlastrixBombExplodeService
{
    [Authored] DSGetter<DS_Bomb> _bombData = new();
    [Authored] DSVarGetter<BombAttributes> _bombAttributes = new();
    [Authored] DSGetter<DS_BlastrixUsable> _usableItem = new();
    [Authored] DSGetter<IInventory> _inventory = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] DSGetter<NumericAttributeDataSet> _blastrixPower = new();
    [Authored] DSGetter<NumericAttributeDataSet> _blastrixRadiusMultiplier = new();
    [Authored] EventField<ExplosionSignalArgs> _explosionEventSignal = new();
    Routine? _routine;

    public BombAttributes BombAttributes => _bombAttributes.Value;
    public float BlastrixPower => ValueOf(_blastrixPower);
    public float BlastrixRadiusMultiplier => ValueOf(_blastrixRadiusMultiplier);

    protected override IBlastrixBombExplodeService Service => this;
    protected override bool BeginOnActorPreBegin => true;

    public override void OnServiceBegin()
    {
        // These three may be missing, as for a bomb without an owner: ValueOf then gives 1 and
        // BombLevel uses level 0. The three after them are read through Required or Value later.
        _blastrixPower.TryGetDataSet(Actor);
        _blastrixRadiusMultiplier.TryGetDataSet(Actor);
        _inventory.TryGetDataSet(Actor);
        _bombData.GetDataSet(Actor);
        _usableItem.GetDataSet(Actor);
        _bombAttributes.GetDataSet(Actor);
        // Comes last because it needs the data sets resolved above. Without an item key the
        // attributes stay as they were installed.
        if (_bombData.Required.ItemKey is { } item) BombLevel.Apply(Actor, item, _inventory.Data, _bombAttributes.Required);
    }

    public override void OnServiceStop() => StopRoutine(_routine);

    public BombProperties GetBombProperties() => _bombData.Required.GetBombProperties(BlastrixPower);
    public float GetRadiusMultiplierAtDepth(Vector3 position) => _bombData.Required.GetRadiusMultiplierAtDepth(position, BlastrixPower);
    /// <summary>
    /// Example: an attribute radius of 4, a unit multiplier of 1.5 and a depth share of 0.5 give 4
    /// * 1.5 * 0.5 = 3.
    /// </summary>
    public float GetCalculatedRadius(Vector3 position) => UnpressedRadius * GetRadiusMultiplierAtDepth(position);

    public ExplosionSignalArgs Create(Vector3 position, float rotation, Action<ExplosionCalculatedArgs>? onExplosionCalculated,
        bool isUrgent, IActor? main, float radiusMultiplier, bool vibrate, bool giveScore, float? customDamage)
    {
        var (bomb, properties) = (_bombData.Required, GetBombProperties());
        // The blast's radius includes depth and the caller's multiplier, while
        // originalExplosionRadius has neither. Only a null customDamage falls back to the bomb's
        // damage; 0 is kept as 0.
        return new(position, GetCalculatedRadius(position) * radiusMultiplier, bomb.ExplosionShapeIndex, bomb.ExplosionColor, rotation,
            onExplosionCalculated, properties.ScreenShakeMultiplier, isUrgent, requestingActor: main, properties.DamageBlueprint,
            hapticVibrate: vibrate, giveScore, damage: customDamage ?? BombAttributes.Damage, originalExplosionRadius: UnpressedRadius)
        {
            InnerShare = bomb.InnerShare > 0 ? bomb.InnerShare : null,
        };
    }

    public ExplosionSignalArgs Explode(float extraDelay, Vector3? customPosition, Action? onExplosionEnded, bool shakeScreen, bool isUrgent,
        float radiusMultiplier, float? customDamage)
    {
        var bomb = _bombData.Required;
        // With a delay of 1, a randomness of 0.2 and an extra delay of 0.5, the result lies
        // between 1.3 and 1.7 seconds.
        var delay = bomb.ExplosionDelay + Chance.Range(-bomb.ExplosionDelayRandomness, bomb.ExplosionDelayRandomness) + extraDelay;
        var explosion = Create(customPosition ?? Actor.MovementTransform.Position, Chance.Range(0f, 360f),
            _usableItem.Required.onExplosionCalculated, isUrgent, Actor,
            radiusMultiplier, vibrate: true, giveScore: true, customDamage);

        // A delay of zero or less raises the blast within this call, so onExplosionEnded runs
        // before the caller gets the returned blast.
        if (delay < float.Epsilon) Raise(explosion, onExplosionEnded);
        else
        {
            // Without this, an earlier delayed request would still go off and the bomb would
            // explode twice.
            StopRoutine(_routine);
            _routine = StartRoutine(ExplodeLater(delay, explosion, customPosition, onExplosionEnded));
        }
        return explosion;
    }

    public void Explode(ExplosionSignalArgs explosionSignalArgs)
    {
        // Overwrites any requester that the caller has set.
        explosionSignalArgs.RequestingActor = Actor;
        _explosionEventSignal.Raise(Actor, explosionSignalArgs);
    }

    // The explosion follows a moving bomb. Its radius was fixed when it was requested.
    IEnumerator ExplodeLater(float delay, ExplosionSignalArgs explosion, Vector3? customPosition, Action? onExplosionEnded)
    {
        yield return Wait.Seconds(delay);
        explosion.Position = customPosition ?? Actor.MovementTransform.Position;
        Raise(explosion, onExplosionEnded);
    }

    void Raise(ExplosionSignalArgs explosion, Action? onExplosionEnded)
    {
        // The order matters to listeners: the usable item's onExploded sees the blast before the
        // signal is raised, and the caller's callback runs last.
        _usableItem.Required.onExploded.InvokeSafe(explosion);
        Explode(explosion);
        onExplosionEnded?.Invoke();
    }

    /// <summary>
    /// The radius before depth is applied. The unit's multiplier counts only if the bomb's
    /// properties allow it.
    /// </summary>
    float UnpressedRadius => BombAttributes.Radius * (GetBombProperties().EffectedByRadiusMultiplier ? BlastrixRadiusMultiplier : 1);

    /// <summary>
    /// Falls back to 1, which changes nothing as a factor, while the service isn't registered or
    /// the attribute wasn't found.
    /// </summary>
    float ValueOf(DSGetter<NumericAttributeDataSet> attribute) => IsRegistered && attribute.Data is { } found ? found.Current : 1;
}
