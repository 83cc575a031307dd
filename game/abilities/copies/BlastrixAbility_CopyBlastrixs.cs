/*
 * Spawns copies around the unit, one for each equal sector of the circle, and keeps moving their
 * target offsets out of the rock. TryUseAbility starts MainRoutine, which grows the copies in
 * turn, updates them until the time is up, shrinks them together and clears IsAbilityActive.
 * OnAbilityDeactivated destroys the copies and empties the list. The copies' own flight and bombs
 * are handled by CopyBlastrix; this ability sets just their Offset after the spawn.
 */
using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>Surrounds the unit with copies for some time. Each copy has its own sector and stays as low in it as the rock allows.</summary>
public class BlastrixAbility_CopyBlastrixs : BlastrixAbility
{
    const float ScaleSeconds = 0.3f, RayAngle = 15;
    const float PopImpulse = 7.5f, PopSpin = 5;
    static readonly int _ground = GetLayer(KnownLayers.ForeGround, KnownLayers.Environment);

    [Authored] SceneObject _copyBlastrixBlueprint;
    [Authored] float _minDistance = 1;
    [Authored] float _maxDistance = 1.5f;
    [Authored] float _distanceFromTerrain = 0.15f;
    [Authored] int _copyCount;
    [Authored] ParticleSystem _spawnParticle;
    readonly List<CopyBlastrix> _copyBlastrixs = [];
    float _duration;

    Vector2 UnitPosition => FinalUser.MovementTransform.Position.XY();

    protected override void OnBegin()
    {
        base.OnBegin();
        _duration = GetAbilityProperty<CopyBlastrixsAbilityProperty>().CopyDuration;
    }

    public override bool TryUseAbility(Action? onBeforeUse)
    {
        if (!CanUseAbility) return false;
        onBeforeUse?.Invoke();
        OnAbilityUsed();
        IsAbilityActive = true;
        StartRoutine(MainRoutine());
        return true;
    }

    protected override void OnAbilityDeactivated()
    {
        // Stop the routine before the list is cleared, because MainRoutine reads the list by
        // index.
        StopAllRoutines();
        foreach (var copy in _copyBlastrixs.Where(copy => copy.IsAlive()))
        {
            copy.StopIfNot();
            Objects.Destroy(copy.sceneObject);
        }
        _copyBlastrixs.Clear();
    }

    IEnumerator MainRoutine()
    {
        // Each copy is fully grown before the next one is spawned, so three copies take about 0.9
        // seconds. The list order matches the sector order, which the loop below relies on.
        for (var i = 0; i < _copyCount; i++) yield return Grow(Spawn(SectorOf(i)));
        for (var endTime = Clock.Now + _duration; Clock.Now < endTime;)
        {
            // Updates one copy per frame to spread the raycasts. With 4 copies a round takes 5
            // frames, and the end time is checked only between rounds. The extra wait also keeps
            // the loop yielding when _copyCount is 0.
            for (var i = 0; i < _copyCount; i++)
            {
                _copyBlastrixs[i].Offset = FindOffset(SectorOf(i));
                yield return Wait.Frame;
            }
            yield return Wait.Frame;
        }
        for (var time = 0f; time < ScaleSeconds;)
        {
            time += Clock.Delta;
            // The last step can overshoot, as 0.31 / 0.3 is above 1. The clamp makes it end
            // exactly at the final scale, which Grow ensures by setting 1 after its loop.
            foreach (var copy in _copyBlastrixs) copy.transform.SetAllScale(NorqEasing.EaseInBack(1, 0, (time / ScaleSeconds).Clamp01()));
            yield return Wait.Frame;
        }
        IsAbilityActive = false;
    }

    /// <summary>
    /// With 4 copies, index 1 covers 90 to 180 degrees, from the unit's left to straight below it.
    /// </summary>
    Sector SectorOf(int index) => new(360f / _copyCount * index, 360f / _copyCount * (index + 1));

    CopyBlastrix Spawn(Sector sector)
    {
        var (origin, direction) = (UnitPosition, DirectionOf(sector.Middle));
        var copy = Objects.Clone(_copyBlastrixBlueprint, origin.XYZ(), Quaternion.Identity).GetComponent<CopyBlastrix>()!;
        _copyBlastrixs.Add(copy);
        copy.UserActor = this;
        // StartFollow and the impulses below use the body and inventory that initialization
        // fetches, so it must come first.
        copy.InitializeIfNot();
        copy.BeginIfNot();
        // A first guess that tests just the middle of the sector, up to the rock if that is
        // nearer. FindOffset replaces it once all copies have grown.
        copy.Offset = Physics.Raycast(origin, direction, _minDistance, _ground) is { IsHit: true } hit ? hit.Point - origin
            : direction * _minDistance;
        copy.StartFollow((Actor)FinalUser);

        var side = direction.X >= 0 ? 1 : -1;
        // Throws the copy up and outwards: for the right side, (1, 2) is normalized and scaled to
        // about (3.4, 6.7).
        copy.Body.AddForce(Vector2.Normalize(new(side, 2)) * PopImpulse, ForceMode.Impulse);
        copy.Body.AddTorque(-PopSpin * side, ForceMode.Impulse);
        return copy;
    }

    IEnumerator Grow(CopyBlastrix copy)
    {
        _spawnParticle.Play();
        for (var time = 0f; time < ScaleSeconds;)
        {
            time += Clock.Delta;
            copy.transform.SetAllScale(NorqEasing.EaseOutBack(0, 1, time / ScaleSeconds));
            _spawnParticle.transform.Position = UnitPosition.XYZ();
            yield return Wait.Frame;
        }
        copy.transform.SetAllScale(1);
        yield return Wait.Frame;
    }

    /// <summary>Searches the sector from its lower edge and returns the first direction that is free of rock.</summary>
    Vector2 FindOffset(Sector sector)
    {
        // A sector of 90 degrees gives 6 rays, 15 degrees apart.
        var (origin, steps) = (UnitPosition, ((sector.End - sector.Start) / RayAngle).RoundToInt());
        for (var i = 0; i < steps; i++)
        {
            // Straight down is 180, so a sector that starts before it is searched backwards from
            // its end. The sector from 90 to 180 is tried at 180, 165 and so on to 105; the one
            // from 180 to 270 at 180, 195 and so on to 255.
            var direction = DirectionOf(sector.Start < 180 ? sector.End - RayAngle * i : sector.Start + RayAngle * i);
            var hit = Physics.Raycast(origin, direction, _maxDistance, _ground);
            if (!hit.IsHit) return direction * _minDistance;
            // There is rock, but beyond the minimum distance, so the copy stays just short of it:
            // a hit at 1.3 gives 1.15 with the default values. A nearer hit rejects this
            // direction.
            if (hit.Distance > _minDistance) return direction * (hit.Distance - _distanceFromTerrain);
        }
        // Every ray was blocked, so the middle is used although rock may be there.
        return DirectionOf(sector.Middle) * _minDistance;
    }

    static Vector2 DirectionOf(float angle) => Vector2.UnitY.Rotate(angle);

    /// <summary>Degrees counter-clockwise from straight up.</summary>
    readonly record struct Sector(float Start, float End)
    {
        public float Middle => (Start + End) / 2;
    }
}

public class CopyBlastrixsAbilityProperty : ActiveAbilityProperty
{
    /// <summary>Seconds from the appearance of the last copy.</summary>
    public float CopyDuration;
}

public class SOContext_AbilityItem_CopyBlastrixs : SOContext_AbilityItemBase<CopyBlastrixsAbilityProperty>;

public class Actor_AbilityUpgradeDisplay_CopyBlastrixs : Actor_AbilityUpgradeDisplay
{
    protected override void SetAttributeFieldDisplays(int upgradeLevel, bool isMaxLevel)
    {
        base.SetAttributeFieldDisplays(upgradeLevel, isMaxLevel);
        ShowField<CopyBlastrixsAbilityProperty>("CopyDuration", upgradeLevel, isMaxLevel, level => level.CopyDuration);
    }
}
