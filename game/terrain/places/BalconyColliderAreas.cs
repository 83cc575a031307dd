namespace Blastrix;

/// <summary>
/// A balcony that is only solid while there is a unit inside the trigger. A unit that steers straight down passes through it.
/// </summary>
public class SimpleBalconyColliderArea : TriggerArea2D
{
    [Authored] SceneObject _balcony;

    protected override void WhenEnabled() => _balcony.SetActive(false);

    protected override void WhenTicked()
    {
        if (TriggeredActors.Count > 0) _balcony.SetActive(!BalconyPassage.IsPlayerDiving);
    }

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        _balcony.SetActive(!BalconyPassage.IsPlayerDiving);
    }

    protected override void OnExitPassed(Collider other, IActor? actor)
    {
        base.OnExitPassed(other, actor);
        if (TriggeredActors.Count == 0) _balcony.SetActive(false);
    }
}

/// <summary>
/// A balcony that becomes solid when a unit enters one area, and stays solid until the unit leaves another, usually larger one, or steers
/// straight down.
/// </summary>
public class AdvancedBalconyColliderArea : Component
{
    [Authored] ActorDetectingArea _activateArea;
    [Authored] ActorDetectingArea _deactivateArea;
    [Authored] SceneObject _balcony;
    bool _isNeeded;

    protected override void WhenEnabled()
    {
        SetNeeded(false);
        _activateArea.onActorEnter += Show;
        _deactivateArea.onActorExit += Hide;
    }

    protected override void WhenDisabled()
    {
        _activateArea.onActorEnter -= Show;
        _deactivateArea.onActorExit -= Hide;
    }

    protected override void WhenTicked()
    {
        if (_isNeeded) SetNeeded(true);
    }

    void Show(IActor actor, Collider? collider) => SetNeeded(true);
    void Hide(IActor actor, Collider? collider) => SetNeeded(false);

    void SetNeeded(bool value)
    {
        _isNeeded = value;
        _balcony.SetActive(value && !BalconyPassage.IsPlayerDiving);
    }
}

/// <summary>
/// While active, allows the unit to pass through an otherwise solid floor: up from below, and down if it is steered straight down.
/// </summary>
public class FloorPassage : Component
{
    [Authored] Collider _floor;
    /// <summary>Whether the unit lands on the floor even if it is steered straight down.</summary>
    [Authored] bool _catchesDivers;

    protected override void WhenTicked() => _floor.enabled = (_catchesDivers || !BalconyPassage.IsPlayerDiving)
        && !BalconyPassage.IsPlayerRisingThrough(_floor);
    protected override void WhenDisabled() => _floor.enabled = true;
}

static class BalconyPassage
{
    const float StraightDown = -0.9f, Up = 0.5f;
    /// <summary>The distance below a floor from which the unit can reach it.</summary>
    const float Reach = 1;
    const float PullSpeed = 5;

    /// <summary>True while the player steers the unit straight down.</summary>
    public static bool IsPlayerDiving =>
        BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull()?.TryGetDataSet<DS_InputDataset>() is { HasDirectionalInput: true } input
        && input.TwoDimensionalInput.Y < StraightDown;

    /// <summary>
    /// True while the player's unit is below or inside the floor, and flies or is steered upwards. If it is steered, it is also pulled
    /// through. Otherwise, it would need a wall that ends above the floor.
    /// </summary>
    public static bool IsPlayerRisingThrough(Collider floor)
    {
        if (BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull() is not { } unit) return false;
        var (place, bounds) = (unit.MovementTransform.Position, floor.Bounds);
        if (place.X < bounds.Min.X || place.X > bounds.Max.X || place.Y > bounds.Max.Y || place.Y < bounds.Min.Y - Reach) return false;
        var body = unit.GetDataSet<BasePhysicsDataSet>().Rigidbody!;
        if (unit.TryGetDataSet<DS_InputDataset>() is not { HasDirectionalInput: true } input || input.TwoDimensionalInput.Y <= Up)
            return body.Velocity.Y > Up;
        body.SetVelocity(body.Velocity.X, MathF.Max(body.Velocity.Y, PullSpeed));
        return true;
    }
}
