namespace Norvane;

/// <summary>
/// Raises an event for everything that a weapon hits during a window of its user's animation. The weapon's last few positions are tested in
/// every frame, so that a quick swing misses nothing. Each target is hit once per window.
/// </summary>
public class TarvosMomentWindowWeaponHitDetectionState : TarvosMomentWindowState
{
    /// <summary>The maximum number of positions.</summary>
    [Authored] int _detectorCount = 5;
    [Authored] LayerMask _layerMask;
    /// <summary>Colliders with these engine tags are ignored.</summary>
    [Authored] List<string> _acceptedGOTags = [];
    /// <summary>The maximum number of colliders at one position.</summary>
    [Authored] int _hitBufferSize = 500;
    [Authored, Resolved] DSGetter<TarvosWeaponDamagingTransformData> _weaponTransform = new();
    [Authored] EventField<InteractionArgs> _weaponHitEvent = new();
    readonly HashSet<string> _acceptedGOTagSet = [];
    readonly HashSet<IActor> _hitObjectsLatestWindow = new(ReferenceEqualityComparer.Instance);
    readonly List<TransformInfo> _detectionTransforms = [];
    Collider3D[] _hitBuffer = [];
    Vector3 _lastCenterPoint, _lastPoint;

    protected override void OnInitialize(ISOPool? pool)
    {
        base.OnInitialize(pool);
        _hitBuffer = new Collider3D[_hitBufferSize];
        _acceptedGOTagSet.UnionWith(_acceptedGOTags);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _detectionTransforms.Clear();
        _hitObjectsLatestWindow.Clear();
    }

    protected override void OnLatestWindowChanged()
    {
        base.OnLatestWindowChanged();
        var weapon = _weaponTransform.Required;
        _detectionTransforms.Clear();
        _hitObjectsLatestWindow.Clear();
        // Far enough away for the first update to add a position.
        _lastCenterPoint = weapon.SizeCollider!.Bounds.Center + 2 * weapon.DamageBoxSize;
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        var weapon = _weaponTransform.Required;
        var blade = weapon.SizeCollider!;
        AddPosition(weapon, blade);
        // A listener may end the swing.
        var entry = Entry;
        for (var i = 0; i < _detectionTransforms.Count && entry == Entry; i++) Test(_detectionTransforms[i], weapon, blade);
        _lastPoint = blade.transform.Position;
    }

    void AddPosition(TarvosWeaponDamagingTransformData weapon, Collider3D blade)
    {
        var center = blade.Bounds.Center;
        if (Vector3.Distance(_lastCenterPoint, center) <= weapon.DamageBoxSize.X / 1.5f) return;
        _lastCenterPoint = center;
        _detectionTransforms.Add(new(blade.transform.Position, blade.transform.Rotation, weapon.DamageBoxSize));
        if (_detectionTransforms.Count > _detectorCount) _detectionTransforms.RemoveAt(0);
    }

    void Test(in TransformInfo box, TarvosWeaponDamagingTransformData weapon, Collider3D blade)
    {
        var filter = new QueryFilter(_layerMask, WithTriggers: true);
        var count = Physics3D.OverlapBox(box.Position, box.Scale, box.Rotation, filter, _hitBuffer);
        var entry = Entry;
        for (var i = 0; i < count && entry == Entry; i++)
            if (_hitBuffer[i].IsAlive() && !_acceptedGOTagSet.Contains(_hitBuffer[i].sceneObject.Tag)) TryHit(_hitBuffer[i], weapon, blade);
        Array.Clear(_hitBuffer, 0, count);
    }

    void TryHit(Collider3D collider, TarvosWeaponDamagingTransformData weapon, Collider3D blade)
    {
        if (!collider.GetFinalPointedColliderOwner(out var owner, out _) || !_hitObjectsLatestWindow.Add(owner)) return;
        if (!owner.TryGetDataSet<TarvosWeaponTargetableObjectData>(out var targetable)) return;
        var (target, user) = (targetable.GetMainTarget, Actor.UserActor ?? Actor);
        if (target == user) return;

        var place = blade.transform.Position;
        _weaponHitEvent.Raise(Actor, new(Actor, user, target, weapon.Actor, new()
        {
            SourcePoint = user.GetFinalMoveTransform().Position,
            OtherCollider = collider,
            Point = collider.ClosestPoint(place),
            EffectDirection = place.DirectionTo(_lastPoint),
        }));
    }
}
