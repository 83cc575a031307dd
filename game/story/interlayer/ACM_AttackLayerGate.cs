namespace Blastrix;

/// <summary>Shows a button at a chamber's gate, which carries the unit inside along a track.</summary>
public class ACM_AttackLayerGate : ActorBehaviour
{
    const string FreezeRequestID = "AttackLayerGate";
    const float SharePerSecond = 0.5f, DegreesPerSecond = 360;

    [Authored] DSGetter<DS_InterLayerPersistent> _interLayerPersistent = new();
    /// <summary>Enabled while the unit is carried.</summary>
    [Authored] InGamePanelMinimizeRequester _hudHider;
    [Authored] TriggerArea2D _trigger;
    [Authored] Spline _blastrixMovementSpline;
    [Authored] Transform _buttonShowUpTransform;
    /// <summary>Only visible if the attack was not completed when the gate started.</summary>
    [Authored] SceneObject? _inCompletedSceneObject;
    /// <summary>Hidden while the unit is carried.</summary>
    [Authored] List<SceneObject> _gateBlocking = [];
    [Authored] ItemKeyProvider? _requiredAbility;
    [Authored] AudioSource? _carrySound;
    IActor? _triggeringActor;
    IBlastrixMovementController? _movementController;
    DS_BrixCamera _brixCamera = null!;

    public bool IsCarrying => _movementController is not null;
    public bool IsAbilityMissing => _requiredAbility?.GetDataSet<DS_LockedItem>() is { IsUnlocked: false };
    static IAttackLayerGateButton? Button => GlobalDataSets.TryGetDataSet<IAttackLayerGateButton>();

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _brixCamera = GlobalDataSets.GetDataSet<DS_BrixCamera>();
        var isCompleted = _interLayerPersistent.GetDataSet(Actor)!.AttackCompleted;
        _inCompletedSceneObject?.SetActive(!isCompleted);
        _trigger.onTriggerEnterEvent += OnUnitEntered;
        _trigger.onTriggerExitEvent += OnUnitLeft;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _trigger.onTriggerEnterEvent -= OnUnitEntered;
        _trigger.onTriggerExitEvent -= OnUnitLeft;
        if (_triggeringActor is not null) Button?.Hide();
        _triggeringActor = null;
        StopAllRoutines();
        EndCarrying();
    }

    void OnUnitEntered(Collider collider, IActor? unit)
    {
        _triggeringActor = unit;
        if (IsCarrying || Button is not { } button) return;
        if (_interLayerPersistent.Required.AttackCompleted) button.ShowAttackCompleted(_buttonShowUpTransform);
        else if (IsAbilityMissing) button.ShowAbilityRequired(_buttonShowUpTransform, _requiredAbility!);
        else button.ShowAttackAvailable(_buttonShowUpTransform, OnPressed);
    }

    void OnUnitLeft(Collider collider, IActor? unit)
    {
        _triggeringActor = null;
        Button?.Hide();
    }

    void OnPressed()
    {
        Button?.Hide();
        if (_triggeringActor.IsAlive() && !IsCarrying) StartRoutine(Carry(_triggeringActor));
    }

    IEnumerator Carry(IActor unit)
    {
        _brixCamera.CameraLimitReleaseReqesting.Add(this);
        _gateBlocking.SetActiveAll(false);
        _hudHider.enabled = true;
        _movementController = unit.GetDataSet<IBlastrixMovementController>();
        _movementController.RequestFreezeMovement(FreezeRequestID, resetVelocity: true);
        _carrySound?.Play();

        var carried = unit.MovementTransform;
        for (var share = _blastrixMovementSpline.NearestShare(carried.Position); share < 1;)
        {
            share += SharePerSecond * Clock.Delta;
            carried.Position = _blastrixMovementSpline.PointAt(share);
            carried.Rotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitZ, float.DegreesToRadians(-DegreesPerSecond * Clock.Delta));
            yield return Wait.Frame;
        }
        (carried.Position, carried.Rotation) = (_blastrixMovementSpline.PointAt(1), Quaternion.Identity);
        EndCarrying();
    }

    void EndCarrying()
    {
        if (_movementController is not { } movement) return;
        _movementController = null;
        if (movement.IsAlive()) movement.RequestUnFreezeMovement(FreezeRequestID);
        _hudHider.enabled = false;
        _brixCamera.CameraLimitReleaseReqesting.Remove(this);
        _gateBlocking.SetActiveAll(true);
    }
}
