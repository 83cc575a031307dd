namespace Blastrix;

/// <summary>
/// The plinko board: moves the unit back and forth on a rail, and drops it on a touch. From a cell, it can ride again or leave.
/// </summary>
public class Actor_HiddenTilePlinkoControl : Actor
{
    const string FreezeRequestID = "PlinkoControl";
    const float BallRadius = 0.2f, UprightSeconds = 0.25f;
    const int CoinsRoundedTo = 50;

    /// <summary>Resolved on the unit.</summary>
    [Authored] DSGetter<DS_BlastrixSkinOwner> _shellDataset = new();
    /// <summary>Minimizes the HUD while it is enabled.</summary>
    [Authored] InGamePanelMinimizeRequester _hudHider;
    [Authored] Trigger2DFilter _enteranceFilter;
    [Authored] SceneObject _camera;
    /// <summary>Only shown while the unit is on the board: from outside, its keys would do something else.</summary>
    [Authored] WorldText _advice;
    /// <summary>From left to right. They are saved by their index.</summary>
    [Authored] HiddenTilePlinkoCell[] _plinkoCells = [];
    /// <summary>A cell's coins and colour, from the ends (0) to the middle (1).</summary>
    [Authored] AnimationCurve _rewardCurve = new();
    [Authored] Gradient _gradient = new();
    [Authored] Transform _moveRail, _moveRailStartPosition, _moveRailEndPosition;
    /// <summary>In the doorway, where the board does not catch the unit.</summary>
    [Authored] Transform _exit;
    /// <summary>Seconds from one end to the other.</summary>
    [Authored] float _movementDuration = 2;
    [Authored] NorqEasing.Ease _ease = NorqEasing.Ease.EaseInOutSine;

    IHiddenTilePlinkoTravelButtonController? _travelButton;
    IActor? _enteredActor;
    IBlastrixMovementController _movementController = null!;
    CircleCollider _ball = null!;
    float _previousColliderRadius;

    protected override void OnBegin()
    {
        base.OnBegin();
        _enteranceFilter.Register(OnEntrance);
        _travelButton = Actor_HiddenTilePlinkoTravelButton.Find();
        _travelButton?.OnTravelRequested += OnTravelRequested;
        _travelButton?.OnLeaveRequested += OnLeaveRequested;
        foreach (var (index, cell) in _plinkoCells.Index())
        {
            var centrality = 1 - 2 * MathF.Abs(0.5f - index / (_plinkoCells.Length - 1f));
            cell.SpriteRenderer.Color = _gradient.Evaluate(centrality);
            cell.Configure($"{CategoryID}_{ActorID}_{index}",
                FloatValueRounder.RoundToValue(_rewardCurve.Evaluate(centrality), CoinsRoundedTo),
                DS_BlastrixCurrencyProvider.CoinKey);
        }
        _advice.Text = "";
    }

    protected override void OnStop()
    {
        base.OnStop();
        _enteranceFilter.Unregister(OnEntrance);
        _travelButton?.OnTravelRequested -= OnTravelRequested;
        _travelButton?.OnLeaveRequested -= OnLeaveRequested;
        LetGo();
    }

    void LetGo()
    {
        StopAllRoutines();
        // When the map is being unloaded, the unit may already have lost its data.
        if (_enteredActor?.TryGetDataSet<IBlastrixMovementController>() is not null)
        {
            _ball.Radius = _previousColliderRadius;
            _movementController.RequestUnFreezeMovement(FreezeRequestID);
            _movementController.RequestReleaseControl(this);
            SetSkinStatus(ShellVisualPartsStatus.Dynamic);
            _travelButton.OrNull()?.Hide(_enteredActor.MovementTransform);
        }
        _enteredActor = null;
        _hudHider.OrNull()?.enabled = false;
        _camera.OrNull()?.SetActive(false);
    }

    void OnEntrance(Collider collider, IActor? actor)
    {
        _enteranceFilter.Unregister(OnEntrance);
        _enteredActor = actor!;
        _camera.SetActive(true);
        _hudHider.enabled = true;
        _movementController = _enteredActor.GetDataSet<IBlastrixMovementController>();
        _movementController.TryRequestTakeControl(this);
        SetSkinStatus(ShellVisualPartsStatus.SnappedToMin);
        _ball = _enteredActor.MovementTransform.GetComponent<CircleCollider>()!;
        _previousColliderRadius = _ball.Radius;
        OnTravelRequested();
    }

    void SetSkinStatus(ShellVisualPartsStatus status) =>
        _shellDataset.GetDataSet(_enteredActor)?.ActiveSkinInstance.OrNull()?.GetDataSet<DS_BlastrixSkin>().Status = status;

    void OnTravelRequested()
    {
        if (_enteredActor is null) return;
        _movementController.RequestFreezeMovement(FreezeRequestID, resetVelocity: true);
        _ball.Radius = BallRadius;
        _advice.Text = "Click or press Space to let go";
        StopAllRoutines();
        StartRoutine(Ride(_enteredActor.MovementTransform));
        StartRoutine(DropOnTouch(_enteredActor.GetDataSet<DS_InputDataset>()));
    }

    IEnumerator Ride(Transform unit)
    {
        unit.TurnTo(0, UprightSeconds);
        var ease = NorqEasing.GetEasingFunction(_ease)!;
        for (var (from, to) = (_moveRailStartPosition, _moveRailEndPosition); ; (from, to) = (to, from))
            for (var timer = new Timer(_movementDuration); timer.IsRunning; timer.Tick())
            {
                unit.Position = _moveRail.Position =
                    Vector2.Lerp(from.Position.XY(), to.Position.XY(), ease(0, 1, timer.Percentage).Clamp01()).XYZ();
                yield return Wait.Frame;
            }
    }

    IEnumerator DropOnTouch(DS_InputDataset input)
    {
        while (input.HasInput) yield return Wait.Frame;
        while (!input.HasInput) yield return Wait.Frame;
        _movementController.RequestUnFreezeMovement(FreezeRequestID);
        _advice.Text = "";
        StopAllRoutines();
        StartRoutine(PlinkoFall.PushOn(_enteredActor!.MovementTransform, transform));
    }

    void OnLeaveRequested()
    {
        if (_enteredActor is not { } unit) return;
        LetGo();
        _advice.Text = "";
        unit.MovementTransform.Position = _exit.Position;
        _enteranceFilter.Register(OnEntrance);
    }
}
