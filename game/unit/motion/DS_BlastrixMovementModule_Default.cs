/*
 * Keeps the ray angle and the vertical multiplier of the crawl as a base value plus the sum of its
 * modifiers. Adding or removing a modifier shifts the current value by its amount, while setting a
 * base or binding the data computes it anew from the list. Both ways agree only as long as a
 * modifier's amount stays the same while it is listed.
 */
namespace Blastrix;

/// <summary>The settings of the crawl. Effects can add to two of them temporarily.</summary>
public class DS_BlastrixMovementModule_Default : DS_BlastrixMovementModule
{
    public float MovementAcceleration = 35;
    [Authored] float _baseMovementRayAngle = 20;
    [Authored] float _baseVerticalMovementSpeedMultiplier = 0.5f;
    /// <summary>
    /// The current values, derived from base and modifiers. They are zero until the data is bound
    /// or a base is set.
    /// </summary>
    float _movementRayAngle, _verticalMovementSpeedMultiplier;

    public List<AttributeModificationArgs> VerticalMovementSpeedModifiers { get; } = [];
    public List<AttributeModificationArgs> MovementRayAngleModifiers { get; } = [];

    /// <summary>The angle between two rays, in degrees.</summary>
    public float MovementRayAngle { get => _movementRayAngle; set => _movementRayAngle = value; }

    public float BaseMovementRayAngle
    {
        get => _baseMovementRayAngle;
        set
        {
            _baseMovementRayAngle = value;
            // Keeps the listed modifiers: with one of +5, changing the base from 20 to 30 moves
            // the current angle from 25 to 35.
            UpdateMovementRayAngle();
        }
    }

    /// <summary>How strongly the unit is pushed up or down; on level ground it has no influence.</summary>
    public float VerticalMovementSpeedMultiplier
    {
        get => _verticalMovementSpeedMultiplier;
        // Bypasses base and modifiers, so the value is lost at the next
        // `UpdateVerticalMovementSpeed`.
        set => _verticalMovementSpeedMultiplier = value;
    }

    public float BaseVerticalMovementSpeedMultiplier
    {
        get => _baseVerticalMovementSpeedMultiplier;
        set
        {
            _baseVerticalMovementSpeedMultiplier = value;
            UpdateVerticalMovementSpeed();
        }
    }

    public void AddVerticalMovementSpeedModifier(AttributeModificationArgs args) =>
        Add(VerticalMovementSpeedModifiers, ref _verticalMovementSpeedMultiplier, args);
    public void RemoveVerticalMovementSpeedModifier(AttributeModificationArgs args) =>
        Remove(VerticalMovementSpeedModifiers, ref _verticalMovementSpeedMultiplier, args);
    public void AddMovementRayAngleModifier(AttributeModificationArgs args) => Add(MovementRayAngleModifiers, ref _movementRayAngle, args);
    public void RemoveMovementRayAngleModifier(AttributeModificationArgs args) =>
        Remove(MovementRayAngleModifiers, ref _movementRayAngle, args);

    /// <summary>
    /// Removes them one by one instead of emptying the lists, so that `onModificationRemoved` is
    /// called for them.
    /// </summary>
    public void ClearModifications()
    {
        while (VerticalMovementSpeedModifiers.Count > 0) RemoveVerticalMovementSpeedModifier(VerticalMovementSpeedModifiers[^1]);
        while (MovementRayAngleModifiers.Count > 0) RemoveMovementRayAngleModifier(MovementRayAngleModifiers[^1]);
    }

    public void UpdateMovementRayAngle() => _movementRayAngle = _baseMovementRayAngle + Sum(MovementRayAngleModifiers);
    public void UpdateVerticalMovementSpeed() =>
        _verticalMovementSpeedMultiplier = _baseVerticalMovementSpeedMultiplier + Sum(VerticalMovementSpeedModifiers);

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        // Binds the data as its base type too, the type by which `MovementLease` looks up a
        // module.
        BindField<DS_BlastrixMovementModule>(context);
        // The authored bases do not pass through the setters, so the current values have to be
        // computed here.
        UpdateMovementRayAngle();
        UpdateVerticalMovementSpeed();
    }

    static void Add(List<AttributeModificationArgs> modifiers, ref float value, AttributeModificationArgs args)
    {
        // Duplicates are not filtered: the same arguments added twice count twice and need two
        // removals.
        modifiers.Add(args);
        var change = Change(ref value, args.Modification);
        args.onModificationEnded?.Invoke();
        args.onModificationApplied?.Invoke(change);
    }

    static void Remove(List<AttributeModificationArgs> modifiers, ref float value, AttributeModificationArgs args)
    {
        // Arguments that are not listed change nothing and trigger no callback, so removing them
        // late, after `ClearModifications`, does not subtract them twice.
        if (!modifiers.Remove(args)) return;
        var change = Change(ref value, -args.Modification);
        args.onModificationRemoved?.Invoke(change);
    }

    static AttributeChange Change(ref float value, float by)
    {
        var old = value;
        value += by;
        return new(old, value, 0, value);
    }

    /// <summary>
    /// Zero for an empty list, which leaves just the base.
    /// </summary>
    static float Sum(List<AttributeModificationArgs> modifiers)
    {
        var sum = 0f;
        foreach (var modifier in modifiers) sum += modifier.Modification;
        return sum;
    }
}

public class MNF_BlastrixMovementModule_Default : TemplateSingleDataManifest<DS_BlastrixMovementModule_Default>;
