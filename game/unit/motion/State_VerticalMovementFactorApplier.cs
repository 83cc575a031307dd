/*
 * Adds two factor modifiers, for vertical speed and ray angle, to the crawl data of the active
 * movement module, and moves them along when another module becomes active. _movementModule
 * remembers which data holds them, so that TakeBack removes them from there and not from the
 * module that is active by then.
 */
namespace Blastrix;

/// <summary>An effect that makes the unit climb better, whichever module has control.</summary>
[Toolkit]
public class State_VerticalMovementFactorApplier : MonoStateComponent
{
    [Authored] DSGetter<IBlastrixMovementController> _movement = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] float _verticalMovementSpeedMultiplierAddition = 0.3f;
    [Authored] float _movementRayAngleAddition = 0.3f;
    DS_BlastrixMovementModule_Default? _movementModule;
    /// <summary>
    /// Kept from enter to exit, because the removal is given the same objects as the addition.
    /// </summary>
    AttributeModificationArgs _verticalModification = null!;
    AttributeModificationArgs _rayModification = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _verticalModification = Factor(_verticalMovementSpeedMultiplierAddition);
        _rayModification = Factor(_movementRayAngleAddition);
        if (_movement.TryGetDataSet(Actor))
        {
            Apply(_movement.Required.ActiveModule);
            _movement.Required.ActiveModuleChanged += OnActiveModuleChanged;
        }
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // If no controller was found on entering, nothing was subscribed or added.
        if (_movement.Data is null) return;
        _movement.Required.ActiveModuleChanged -= OnActiveModuleChanged;
        TakeBack();
    }

    void OnActiveModuleChanged(IActor? old, IActor? now)
    {
        // Must come first, since Apply overwrites _movementModule and the old module would keep
        // its modifiers.
        TakeBack();
        Apply(now);
    }

    void Apply(IActor? module)
    {
        // Null for a module without crawl data; then nothing is added, or taken back later.
        _movementModule = module?.TryGetDataSet<DS_BlastrixMovementModule_Default>();
        _movementModule?.AddVerticalMovementSpeedModifier(_verticalModification);
        _movementModule?.AddMovementRayAngleModifier(_rayModification);
    }

    void TakeBack()
    {
        _movementModule?.RemoveVerticalMovementSpeedModifier(_verticalModification);
        _movementModule?.RemoveMovementRayAngleModifier(_rayModification);
        _movementModule = null;
    }

    AttributeModificationArgs Factor(float amount) =>
        new(amount, Actor.FinalUser, Actor, Actor, isFactor: true, maxValueIncreasingFactor: true);
}
