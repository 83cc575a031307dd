/*
 * Runs the magnet ability, which follows its user and regularly looks for resources to shake or
 * pull. TryUseAbility starts UpdateRoutine, which calls Scan until the duration is over and then
 * clears IsAbilityActive; OnAbilityDeactivated stops the routine and calms what still shakes. Scan
 * hands each target to Shake, Pull or Calm by its distance. These three keep
 * _vibratedMagnetTargets up to date and raise the events that the particles and sounds follow.
 */
namespace Blastrix;

public interface IMagnet
{
    List<IMagnetTarget> CurrentVibratingTargets { get; }
    event Action<IMagnetTarget> OnTargetPulled;
    event Action<IMagnetTarget> OnTargetStartedVibration;
    event Action<IMagnetTarget> OnTargetStoppedVibration;
    /// <summary>Targets shake fully up to the first distance, and not at all beyond the second.</summary>
    Vector2 VibrationRange { get; }
    float AttractionRange { get; }
    IActor Actor { get; }
}

/// <summary>Follows the unit for some time, shakes the targets around it and pulls the close ones out of the rock.</summary>
public class Actor_Magnet : BlastrixAbility, IMagnet
{
    const float ScanInterval = 0.1f;

    static readonly int _resources = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Resource);

    [Authored] Vector2 _vibrationRange = new(2, 3);
    [Authored] float _attractionRange = 1.75f;
    readonly List<Collider> _collidersInRange = [];
    /// <summary>
    /// The first list lasts from scan to scan and holds what this magnet shakes; the second is
    /// refilled by each scan.
    /// </summary>
    readonly List<IMagnetTarget> _vibratedMagnetTargets = [], _inRange = [];
    Routine? _routine;

    public event Action<IMagnetTarget>? OnTargetPulled;
    public event Action<IMagnetTarget>? OnTargetStartedVibration;
    public event Action<IMagnetTarget>? OnTargetStoppedVibration;

    /// <summary>
    /// This is the live list, which Shake and Calm change, so a caller must finish enumerating it
    /// before it yields.
    /// </summary>
    public List<IMagnetTarget> CurrentVibratingTargets => _vibratedMagnetTargets;
    public Vector2 VibrationRange => _vibrationRange;
    public float AttractionRange => _attractionRange;
    IActor IMagnet.Actor => this;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        this.ShareDataSet<IMagnet>(this);
    }

    public override bool TryUseAbility(Action? onBeforeUse)
    {
        if (!CanUseAbility) return false;
        onBeforeUse?.Invoke();
        IsAbilityActive = true;
        _routine = StartRoutine(UpdateRoutine());
        OnAbilityUsed();
        return true;
    }

    /// <summary>
    /// Calm removes the target it is given, so taking the last one each time empties the list
    /// without an enumeration that the removal would break.
    /// </summary>
    protected override void OnAbilityDeactivated()
    {
        StopRoutine(_routine);
        while (_vibratedMagnetTargets is [.., var target]) Calm(target);
    }

    IEnumerator UpdateRoutine()
    {
        var (unit, scan) = (UserActor!.MovementTransform, new Timer(ScanInterval));
        for (var remaining = GetAbilityProperty<MagnetAbilityProperty>().Duration; remaining > 0; remaining -= Clock.Delta)
        {
            MovementTransform.SetPositionAndRotation(unit.Position, Quaternion.Identity);
            // Tick returns false once the interval is over.
            if (!scan.Tick())
            {
                scan.Reset();
                Scan();
            }
            yield return null;
        }
        IsAbilityActive = false;
    }

    void Scan()
    {
        var center = MovementTransform.Position.XY();
        FindTargets(center);
        // Runs backwards because Calm removes entries. A target that is already taken, by
        // whichever magnet, leaves the list here too.
        for (var i = _vibratedMagnetTargets.Count - 1; i >= 0; i--)
            if (_vibratedMagnetTargets[i] is var target && (target.IsTaken() || !_inRange.Contains(target))) Calm(target);

        foreach (var target in _inRange)
        {
            if (target.IsTaken()) continue;
            // The query finds colliders, but the choice depends on the visible object's position.
            // With the default ranges, a distance of 1.6 pulls and 2.5 shakes. At 3.2 nothing new
            // starts, though a target that already shakes goes on while its collider is in the
            // circle.
            var distance = Vector2.Distance(center, target.MagnetTargetObject.transform.Position.XY());
            if (distance <= _attractionRange) Pull(target);
            else if (distance <= _vibrationRange.Y && target.CurrentStatus != VibrationTargetStatus.Vibrating) Shake(target);
        }
    }

    void FindTargets(Vector2 center)
    {
        _inRange.Clear();
        var found = Physics.OverlapCircle(center, _vibrationRange.Y, _resources, _collidersInRange);
        // Skip ore that is still buried or already blasted free: it keeps its collider, but there is nothing visible to pull.
        for (var i = 0; i < found; i++)
            if (InteractionExtension.TryGetActorFrom(_collidersInRange[i], out var actor)
                && actor?.TryGetDataSet<IMagnetTarget>() is { MagnetTargetObject.IsActive: true } target) _inRange.Add(target);
    }

    void Shake(IMagnetTarget target)
    {
        target.StartVibration(this, _vibrationRange);
        // A target whose service has begun anew is Idle again but can still be listed, and must
        // not be listed twice.
        if (!_vibratedMagnetTargets.Contains(target)) _vibratedMagnetTargets.Add(target);
        OnTargetStartedVibration?.Invoke(target);
    }

    void Pull(IMagnetTarget target)
    {
        // Must come before GetPulled: a taken target ignores StopVibration. Listeners thus hear
        // that the shaking stopped before they hear of the pull.
        if (target.CurrentStatus == VibrationTargetStatus.Vibrating) Calm(target);
        target.GetPulled(this);
        OnTargetPulled?.Invoke(target);
    }

    void Calm(IMagnetTarget target)
    {
        _vibratedMagnetTargets.Remove(target);
        // Even for a destroyed target the entry is removed and the event raised, so listeners can
        // drop what they keep for it.
        if (target.IsAlive()) target.StopVibration();
        OnTargetStoppedVibration?.Invoke(target);
    }
}

public class MagnetAbilityProperty : ActiveAbilityProperty
{
    public float Duration = 10;
}

public class SOContext_AbilityItem_Magnet : SOContext_AbilityItemBase<MagnetAbilityProperty>;

public class Actor_AbilityUpgradeDisplay_Magnet : Actor_AbilityUpgradeDisplay
{
    protected override void SetAttributeFieldDisplays(int upgradeLevel, bool isMaxLevel)
    {
        base.SetAttributeFieldDisplays(upgradeLevel, isMaxLevel);
        ShowField<MagnetAbilityProperty>("Duration", upgradeLevel, isMaxLevel, level => level.Duration);
    }
}
