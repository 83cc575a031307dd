namespace Blastrix;

/// <summary>
/// Holds the unit still while the player aims a harpoon, fires it when the touch ends, and pulls the unit to the point that was hit.
/// </summary>
public class BlastrixAbility_Hook : BlastrixAbility
{
    /// <summary>Keys steer in steps of 45 degrees. A correction of up to half a step lets them aim at everything within reach.</summary>
    const float MaxAimHelp = 22.5f, AimHelpStep = 2.5f;
    /// <summary>Players who know the hook steer sooner than that.</summary>
    const float HintDelay = 0.8f;

    [Authored] DSGetter<IBlastrixMovementController> _blastrixMovementController = OfUnit<IBlastrixMovementController>();
    [Authored] DSGetter<DS_Blastrix> _blastrix = OfUnit<DS_Blastrix>();
    [Authored] DSGetter<DS_InputDataset> _input = OfUnit<DS_InputDataset>();
    [Authored] DSGetter<DS_HarpoonGun> _harpoon = new();
    [Authored] DSGetter<DS_BlastrixMovementModule> _movementModule = new();
    [Authored] DSGetter<BasePhysicsDataSet> _physicsDataset = OfUnit<BasePhysicsDataSet>();
    /// <summary>Says how to aim, if the player doesn't.</summary>
    [Authored] SceneObject _aimHint;

    public HookBehaviour Hook => _harpoon.Required.Hook;
    public HarpoonGunBehaviour Harpoon => _harpoon.Required.Harpoon;
    public Body Rigidbody => _physicsDataset.Required.Rigidbody!;

    protected override void OnBegin()
    {
        base.OnBegin();
        _blastrixMovementController.GetDataSet(this);
        _blastrix.GetDataSet(this);
        _input.GetDataSet(this);
        _physicsDataset.GetDataSet(this);
        _movementModule.GetDataSet(this)!.onMovementModuleOverridenByOther += OnMovementModuleOverridenByOther;
        _harpoon.GetDataSet(this)!.MaxShootDistance = GetAbilityProperty<HookAbilityProperty>().MaxShootDistance;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _movementModule.Required.onMovementModuleOverridenByOther -= OnMovementModuleOverridenByOther;
    }

    public override bool TryUseAbility(Action? onBeforeUse)
    {
        if (!CanUseAbility) return false;
        if (!_blastrixMovementController.Required.TryRequestTakeControl(this))
        {
            // A refused request stays in the queue, and would later hold the unit without a hook.
            _blastrixMovementController.Required.RequestReleaseControl(this);
            return false;
        }
        onBeforeUse?.Invoke();
        OnAbilityUsed();
        StartRoutine(HarpoonGunControl());
        return true;
    }

    protected override void OnAbilityDeactivated()
    {
        StopAllRoutines();
        Rigidbody.FreezePosition = Rigidbody.FreezeRotation = false;
        _blastrixMovementController.Required.RequestReleaseControl(this);
        _blastrix.Required.ExplosionBlockers.Remove(this);
        Harpoon.sceneObject.SetActive(false);
        _aimHint.SetActive(false);
        Hook.Retract();
    }

    IEnumerator HarpoonGunControl()
    {
        IsAbilityActive = true;
        Rigidbody.FreezePosition = Rigidbody.FreezeRotation = true;
        _blastrix.Required.ExplosionBlockers.Add(this);
        // The hint must be upright, but the transform still has the direction of the last shot.
        (MovementTransform.Up, MovementTransform.LocalScale) = (Vector3.UnitY, Vector3.One);
        for (var waited = 0f; !_input.Required.HasInput; waited += Clock.Delta)
        {
            if (waited > HintDelay) _aimHint.SetActive(true);
            yield return Wait.Frame;
        }
        _aimHint.SetActive(false);

        Harpoon.sceneObject.SetActive(true);
        UpdateActorTransform();
        _harpoon.Required.FollowTransform.Position = transform.Position;
        Harpoon.BeginAim();
        while (IsTouchHeld(_input.Required))
        {
            UpdateActorTransform();
            Harpoon.UpdateAim();
            yield return Wait.Frame;
        }
        Harpoon.EndAim();
        yield return Hook.FireHook(Harpoon.DoesHit);

        Harpoon.sceneObject.SetActive(false);
        yield return Harpoon.DoesHit ? Hook.PullHookAndMove() : Hook.PullEmptyHook();
        IsAbilityActive = false;
    }

    void UpdateActorTransform()
    {
        var direction = _input.Required is { HasDirectionalInput: true, InputDirection: var input } ? input : Vector2.UnitX;
        if (KeyFinger.IsSteering) direction = HelpToAim(direction);
        MovementTransform.Up = direction.XYZ();
        MovementTransform.LocalScale = new(direction.X > 0 ? 1 : -1, 1, 1);
        MovementTransform.Position = Rigidbody.Position.XYZ();
    }

    /// <summary>
    /// If there is nothing to hit in the aim direction, returns the nearest one with a target, within the allowed correction.
    /// </summary>
    Vector2 HelpToAim(Vector2 aim)
    {
        for (var turn = 0f; turn <= MaxAimHelp; turn += AimHelpStep)
            for (var side = -1; side <= 1; side += 2)
            {
                var turned = Vector2.Transform(aim, Matrix3x2.CreateRotation(float.DegreesToRadians(side * turn)));
                if (Harpoon.GetRay(Rigidbody.Position, turned).IsHit) return turned;
            }
        return aim;
    }

    // Unfreeze the unit, or the module that took control could not move it.
    void OnMovementModuleOverridenByOther(IActor other)
    {
        if (CooldownModification > 0) Log.Error("Hook ability movement module overridden by " + other, this);
        IsAbilityActive = false;
    }
}

public class HookAbilityProperty : ActiveAbilityProperty
{
    public float MaxShootDistance = 20;
}

public class SOContext_AbilityItem_Hook : SOContext_AbilityItemBase<HookAbilityProperty>;

public class Actor_AbilityUpgradeDisplay_Hook : Actor_AbilityUpgradeDisplay
{
    protected override void SetAttributeFieldDisplays(int upgradeLevel, bool isMaxLevel)
    {
        base.SetAttributeFieldDisplays(upgradeLevel, isMaxLevel);
        ShowField<HookAbilityProperty>("HookDistance", upgradeLevel, isMaxLevel, level => level.MaxShootDistance);
    }
}
