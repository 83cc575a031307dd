/*
 * Stores one blueprint for the air and one for the ground, and reports changes to them. Both
 * setters go through Set, which ignores an equal value and otherwise makes the change before it
 * raises the general event.
 */
namespace Norvane;

/// <summary>The blueprints that move a character in the air and on the ground.</summary>
[Toolkit]
public class TarvosDefaultLocomotionBodyRuleDataSet : DataSet
{
    [Authored] SceneObject? _airborneLocomotionBlueprint;
    [Authored] SceneObject? _groundedBlueprintLocomotionBlueprint;

    public event Action<IActor, SceneObject?, SceneObject?>? onAirborneLocomotionBlueprintChanged;
    public event Action<IActor, SceneObject?, SceneObject?>? onGroundedLocomotionBlueprintChanged;
    public event Action<IActor>? onAnyBlueprintChanged;

    public SceneObject? AirborneLocomotionBlueprint
    {
        get => _airborneLocomotionBlueprint;
        set => Set(ref _airborneLocomotionBlueprint, value, onAirborneLocomotionBlueprintChanged);
    }

    public SceneObject? GroundedLocomotionBlueprint
    {
        get => _groundedBlueprintLocomotionBlueprint;
        set => Set(ref _groundedBlueprintLocomotionBlueprint, value, onGroundedLocomotionBlueprintChanged);
    }

    void Set(ref SceneObject? blueprint, SceneObject? value, Action<IActor, SceneObject?, SceneObject?>? changed)
    {
        if (blueprint == value) return;
        // The delegate was read when the setter was called, so a handler that subscribes to the
        // specific event during this change is not part of it.
        Change(ref blueprint, value, changed);
        onAnyBlueprintChanged?.Invoke(Actor!);
    }
}
