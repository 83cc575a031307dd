namespace Blastrix;

/// <summary>
/// A shotgun's shot: a fan of pellets that all hit in the frame in which it begins. The pellets' blasts only cut the rock. The bullet deals
/// the damage itself: less with distance, and at most once to each actor.
/// </summary>
public class Actor_ShotgunBullet : Actor
{
    /// <summary>The pellets start behind the muzzle, because the muzzle may be inside rock.</summary>
    const float Setback = 0.3f;
    const float DamageRadius = 1;

    static readonly Vector2 _pelletSize = new(1, 0.1f);
    static readonly QueryFilter _victims = new(BrixLayersHelper.GetLayer(
        BrixLayersHelper.KnownLayers.Enemy, BrixLayersHelper.KnownLayers.PlayerInteractable, BrixLayersHelper.KnownLayers.Player),
        WithTriggers: true);

    [Authored] DSGetter<IBlastrixBombExplodeService> _explodeService = new();
    [Authored] DSVarGetter<BombAttributes> _bombAttributes = new();
    [Authored] StateField _runningState = new();
    /// <summary>The damage factor, from the muzzle (0) to the full range (1).</summary>
    [Authored] AnimationCurve _damageFallOff = AnimationCurve.Linear(0, 1, 1, 0);
    [Authored] RadialHelper.RadialDirectionInfo _radialDirectionInfo;
    readonly Collider[] _colliders = new Collider[5];
    readonly CastHit[] _raycastBuffer = new CastHit[5];
    readonly HashSet<IActor> _damagedActors = [];

    BombAttributes Attributes => _bombAttributes.Value;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _runningState.InitializeIfNeedsInitialize(SOPool);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _explodeService.GetDataSet(this);
        _bombAttributes.GetDataSet(this);
        _radialDirectionInfo.DivisionCount = Attributes.SpawnCount;
        _runningState.State.CheckoutEnter(this);

        var damageBlueprint = this.GetDataSet<IVar<ItemKeyProvider>>().Value.GetDataSet<DS_BombItem>().DamageBlueprint;
        _damagedActors.Clear();
        _radialDirectionInfo.MiddleVector = MovementTransform.Up;
        var origin = (MovementTransform.Position - MovementTransform.Up * Setback).XY();
        foreach (var direction in RadialHelper.GetDirections(_radialDirectionInfo))
            if (Raycast(origin, direction.XY()) is { IsHit: true } hit)
                Land(hit.Point, Vector2.Distance(origin, hit.Point), damageBlueprint);
        CheckoutFinished("Actor_EnemyFightShotgunBullet");
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        _runningState.State.CheckoutExit();
    }

    CastHit Raycast(Vector2 origin, Vector2 direction)
    {
        var angle = MathF.Atan2(-direction.X, direction.Y) * HMath.RadiansToDegrees;
        var count = Physics.BoxCast(origin, _pelletSize, angle, direction, Attributes.Range, BrixLayersHelper.PhysicsInteractables,
            _raycastBuffer);
        var hit = GunShots.NearestHit(_raycastBuffer.AsSpan(0, count), FinalUser);
        if (!hit || hit.Distance > 0) return hit;

        // The box is wider than the unit, so along a floor or wall it starts inside rock. A ray does not.
        count = Physics.Raycast(origin, direction, Attributes.Range, BrixLayersHelper.PhysicsInteractables, _raycastBuffer);
        return GunShots.NearestHit(_raycastBuffer.AsSpan(0, count), FinalUser);
    }

    void Land(Vector2 point, float distance, SceneObject? damageBlueprint)
    {
        var count = Physics.OverlapCircle(point, DamageRadius, _victims, _colliders);
        _explodeService.Required.Explode(customPosition: point.XYZ(), customDamage: 0);
        if (damageBlueprint is null) return;

        var damage = Attributes.Damage * _damageFallOff.Evaluate(Attributes.Range > 0 ? distance / Attributes.Range : 0);
        foreach (var collider in _colliders.AsSpan(0, count))
        {
            InteractionExtension.TryGetActorFrom(collider, out var target);
            if (target is null || target == FinalUser || !_damagedActors.Add(target)) continue;
            if (target.PrepareDamage(FinalUser, this, damageBlueprint, damage) is not { } effect) continue;
            effect.GetDataSet<DamageDataset>().DamagePosition = point.XYZ();
            effect.BeginIfNot();
        }
    }
}
