namespace Blastrix;

/// <summary>How a rival in the gun fight attacks, and its current target.</summary>
public class DS_BrixAI_GunFight : DataSet
{
    /// <summary>The group of all units in the fight.</summary>
    public GenericKey BlastrixGK;
    /// <summary>As squared distances. Each rival attacks within a random value between them.</summary>
    public float MinimumAttackRange, MaximumAttackRange;
    public float ShootCooldown = 0.5f;
    /// <summary>The squared distance to the target, with the weight of each axis.</summary>
    public float ClosestDistance { get; set; }
    public Transform? SelectedClosest { get; set; }
}

public class MNF_BrixAI_GunFight : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BrixAI_GunFight> _shotgunFight = new();

    public override void OnInstallManifestData(IActor? actor) => _shotgunFight.InstallField(actor);
}

/// <summary>Pursues the closest unit and fires while it is in range.</summary>
public class SM_BrixAI_GunFight : MoldedStateMachineComponent
{
    [Authored] StateField _moveToEnemy = new(), _fire = new();
    [Authored, Resolved] DSVarGetter<bool> _enemyOutOfRange = new();
    [Authored, Resolved] DSVarGetter<bool> _ready2Fire = new();

    protected override StateField InitialState => _moveToEnemy;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_moveToEnemy, _fire, () => _ready2Fire.Value);
        AddCallbackTransition(_fire, _moveToEnemy, () => _enemyOutOfRange.Value);
    }
}

/// <summary>Compares the distance to the target with a random attack range.</summary>
public class State_BrixAI_GunFightCheckRange : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BrixAI_GunFight> _shotgunFightDS = new();
    [Authored, Resolved] DSVarGetter<bool> _outOfRange = new();
    [Authored, Resolved] DSVarGetter<bool> _fire = new();
    float _randomAttackRange;

    protected override void OnEnter()
    {
        base.OnEnter();
        var settings = _shotgunFightDS.Required;
        _randomAttackRange = Chance.Range(settings.MinimumAttackRange, settings.MaximumAttackRange);
        RegisterUpdate(UpdateMode.Update, Check);
    }

    void Check()
    {
        var isInRange = _shotgunFightDS.Required.ClosestDistance < _randomAttackRange;
        _outOfRange.Value = !isInRange;
        _fire.Value = isInRange;
    }
}

/// <summary>Keeps selecting the closest other unit that is still fighting, and points the rival's move direction at it.</summary>
public class State_BrixAI_GunFightSetDirectionToClosestBlastrix : MonoStateComponent
{
    const float Unknown = 9999;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_BrixAI_GunFight> _shotgunFightDS = new();
    /// <summary>The weight of each axis in the distance.</summary>
    [Authored] Vector3 _distanceAxisMultiplier = Vector3.One;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, Aim);
    }

    void Aim()
    {
        var (fight, self) = (_shotgunFightDS.Required, _physicsDataset.Required.Actor!);
        if (ActorUtility.GetGlobalList(fight.BlastrixGK.ID) is not { } units) return;
        var position = self.MovementTransform.Position;
        var (closest, least) = ((Transform?)null, Unknown);
        foreach (var unit in units)
        {
            if (unit == self || State_GunFightDeaths.IsDead(unit)) continue;
            var distance = ((unit.MovementTransform.Position - position) * _distanceAxisMultiplier).LengthSquared();
            if (closest is null || distance < least) (closest, least) = (unit.MovementTransform, distance);
        }
        if (closest is null) return;
        (fight.SelectedClosest, fight.ClosestDistance) = (closest, least);
        self.MoveDirection = position.DirectionTo(closest);
    }
}

/// <summary>Fires the rival's gun again and again, but not while it falls.</summary>
public class State_BrixAI_GunFight_FireGun : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrixDataset = new();
    [Authored, Resolved] DSGetter<DS_BrixAI_GunFight> _shotgunFightDS = new();
    [Authored, Resolved] DSVarGetter<bool> _isAirborne = new();
    [Authored] EventField<FireRequest> _fireEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Fire());
        UntilExit(StopAllRoutines);
    }

    IEnumerator Fire()
    {
        while (true)
        {
            yield return Wait.Frame;
            while (_isAirborne.Value) yield return Wait.Frame;
            _fireEvent.Raise(Actor, new(Vector2.Zero));
            while (_blastrixDataset.Required.ActiveUsableInstance.IsAlive()) yield return Wait.Frame;
            yield return Wait.Seconds(_shotgunFightDS.Required.ShootCooldown);
        }
    }
}

/// <summary>Stops driving during the attack, but keeps aiming. Otherwise, all units would end up in one heap.</summary>
public class State_BrixAI_GunFightStandStill : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BrixAI_DirectedMoving> _directedMove = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var steering = _directedMove.Required;
        var pursuit = steering.DirectionChangeInputValue;
        steering.DirectionChangeInputValue = AnimationCurve.Constant(0, 1, 0);
        UntilExit(() => steering.DirectionChangeInputValue = pursuit);
    }
}

/// <summary>Turns a rival into a wreck that no longer drives, and that lets units and shots pass.</summary>
public class State_GunFightWreck : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _fuel = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var (unit, fuel) = (Actor.sceneObject, _fuel.Required);
        var (layer, left) = (unit.Layer, fuel.Current);
        fuel.Current = 0;
        unit.Layer = (int)BrixLayersHelper.KnownLayers.ExtraBomb; // collides only with the ground
        UntilExit(() => (unit.Layer, fuel.Current) = (layer, left));
    }
}
