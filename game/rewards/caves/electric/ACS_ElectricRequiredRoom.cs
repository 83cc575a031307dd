/*
 * Controls a cave lock that opens with electricity instead of a price. OnServiceBegin restores the
 * state and starts the switch. When the player turns that on, OnSwitched moves the status to
 * ElectricityOn and starts PowerUp, which runs the camera and the lit line from the switch to the
 * door. ShowButton offers what fits the status, and OnCaveCollected ends it at Completed. The
 * status only moves forward, and the visuals, cable and switch are set from it.
 */
namespace Blastrix;

public enum ElectricRequiredRoomStatus { WaitingForElectricity = 0, ElectricityOn = 1, Completed = 2 }

public interface IElectricRequiredRoomController : IHiddenCaveLock
{
    event Action<ElectricRequiredRoomStatus>? onElectricRequiredRoomStatusChanged;
    ElectricRequiredRoomStatus CurrentStatus { get; }
}

/// <summary>
/// The lock of a cave whose door needs electricity. A cable leads to a buried switch. When the switch is turned on, the camera follows the
/// current back to the door.
/// </summary>
public class ACS_ElectricRequiredRoom : ActorMonoService<IElectricRequiredRoomController>, IElectricRequiredRoomController
{
    const float ButtonOffset = 0.25f;

    [Authored] DSGetter<DS_HiddenRewardCavesGlobalPersistent> _hiddenCaves = DSGetter<DS_HiddenRewardCavesGlobalPersistent>.SingleGlobal();
    [Authored] EventField<FollowTargetChangeArgs> _followTargetChangeEvent = new();
    [Authored] EventField<Transform> _returnToDefaultTargetEvent = new();
    [Authored] Actor_ElectricRequiredRoomSwitch _switch;
    [Authored] ElectricRequiredRoomCableAnimationOnExplosion _cableAnimationOnExplosion;
    [Authored] ElectricRequiredRoomElectricCable _cable;
    [Authored] SceneObject[] _electrifiedVisuals = [], _electricRequiredVisuals = [];
    [Authored] Sprite _hasElectricityIcon, _noElectricityIcon;
    /// <summary>The camera's target, which moves along the cable.</summary>
    [Authored] Transform _tempFollow;
    /// <summary>The share of the cable per second.</summary>
    [Authored] float _followSpeed = 0.4f;
    [Authored] float _animationStartDelay, _animationEndDelay;
    [Authored] LineRenderer _hasElectricityCableRenderer;
    [Authored] TimelineDirector _electricityOnTimeline;

    bool _hasCamera;

    public event Action<ElectricRequiredRoomStatus>? onElectricRequiredRoomStatusChanged;

    public ElectricRequiredRoomStatus CurrentStatus
    {
        get;
        private set
        {
            if (field == value) return;
            field = value;
            onElectricRequiredRoomStatusChanged?.Invoke(value);
        }
    }

    protected override IElectricRequiredRoomController Service => this;

    bool IsPowered => CurrentStatus != ElectricRequiredRoomStatus.WaitingForElectricity;
    static IInGameConfirmButton? Button => GlobalServices.TryGetService<IInGameConfirmButton>(out var button) ? button : null;

    protected override void OnAfterInitialize()
    {
        base.OnAfterInitialize();
        Actor.SetDataSet<IHiddenCaveLock>(this);
        _hiddenCaves.GetDataSet(Actor);
    }

    public override void OnServiceBegin()
    {
        if (IsCollected()) CurrentStatus = ElectricRequiredRoomStatus.Completed;
        _switch.UserActor = Actor;
        _switch.InitializeIfNot();
        // The switch must have begun before it is set, because its OnBegin clears _isSetUp, and
        // the next call then applies the visuals even if IsOn is unchanged.
        _switch.BeginIfNot();
        if (IsPowered) _switch.TurnOn(isSilent: true);
        else _switch.TurnOff(isSilent: true);
        _switch.onSwitched += OnSwitched;

        _cableAnimationOnExplosion.enabled = !IsPowered;
        _hasElectricityCableRenderer.enabled = IsPowered;
        SetCurrentFront(1, 0);
        ShowVisuals();
    }

    public override void OnServiceStop()
    {
        StopAllRoutines();
        ReturnCamera();
        _switch.onSwitched -= OnSwitched;
        _switch.StopIfNot();
        _cableAnimationOnExplosion.OrNull()?.enabled = false;
    }

    /// <summary>
    /// Looks up the save under the actor ID, with the category in front if there is one: category
    /// "ice" and ID "cave3" give "ice_cave3".
    /// </summary>
    public bool IsCollected() =>
        _hiddenCaves.Required.IsHiddenCaveCollected(string.IsNullOrEmpty(Actor.CategoryID) ? Actor.ActorID
            : $"{Actor.CategoryID}_{Actor.ActorID}");

    public void ShowButton(Action onCollected)
    {
        // A completed room matches neither case and gets no button. The unpowered button has
        // hideOnClick false because PointAlongCable hides it.
        if (CurrentStatus == ElectricRequiredRoomStatus.ElectricityOn)
            Button?.Show("READY TO OPEN!", onCollected, transform, ButtonOffset, _hasElectricityIcon, "Confirm", hideOnClick: true);
        else if (!IsPowered)
            Button?.Show("NEEDS ELECTRIC", PointAlongCable, transform, ButtonOffset, _noElectricityIcon, "Confirm",
                hideOnClick: false);
    }

    public void HideButton() => Button?.Hide();
    public void OnCaveCollected() => CurrentStatus = ElectricRequiredRoomStatus.Completed;

    void PointAlongCable()
    {
        _cable.ShowCable(_cable.transform.Position);
        HideButton();
    }

    void OnSwitched(bool isOn)
    {
        // Turning off has no effect on the room, and once it is powered, a repeated signal cannot
        // start the sequence twice.
        if (!isOn || IsPowered) return;
        CurrentStatus = ElectricRequiredRoomStatus.ElectricityOn;
        _cableAnimationOnExplosion.enabled = false;
        StartRoutine(PowerUp());
    }

    IEnumerator PowerUp()
    {
        yield return Wait.Seconds(_animationStartDelay);
        // _hasCamera is set before the camera is sent off, so that a stop during the sequence
        // brings it back through ReturnCamera.
        _hasElectricityCableRenderer.enabled = _hasCamera = true;
        _tempFollow.Position = _cable.Spline.PointAt(1);
        _followTargetChangeEvent.Raise(Actor, new(_tempFollow, 0, 0));
        var activator = GetComponent<ACM_PlayerCloseStateAndSceneObjectActivator>();
        // The player is at the switch, not at the door, so the close state is held by hand until
        // the camera is back.
        activator?.StopChecking(deactivateContainer: false, setPlayerCloseFalse: false);
        activator?.SetPlayerClose(true);

        _tempFollow.sceneObject.SetActive(true);
        // Runs from 1 at the switch to 0 at the door. At 0.4 per second that takes 2.5 seconds.
        // Max makes the last step land on exactly 0, which ends the loop, so the speed must be
        // above 0.
        for (var share = 1f; share > 0;)
        {
            share = MathF.Max(0, share - _followSpeed * Clock.Delta);
            _tempFollow.Position = _cable.Spline.PointAt(share);
            SetCurrentFront(0, share);
            yield return Wait.Frame;
        }
        SetCurrentFront(1, 0);
        _tempFollow.sceneObject.SetActive(false);
        _electricityOnTimeline.Play();
        yield return Wait.Seconds(_electricityOnTimeline.Duration);

        ShowVisuals();
        yield return Wait.Seconds(_animationEndDelay);
        ReturnCamera();
        yield return Wait.Seconds(_animationEndDelay);
        activator?.StartChecking();
    }

    /// <summary>
    /// Moves the first alpha key. Alpha 0 at the given share is the moving front, and alpha 1 at
    /// share 0 lights the line from its door end.
    /// </summary>
    void SetCurrentFront(float alpha, float share) => _hasElectricityCableRenderer.Style.Colors.SetAlphaKey(0, new(alpha, share));

    void ShowVisuals()
    {
        foreach (var visual in _electrifiedVisuals) visual.SetActive(IsPowered);
        foreach (var visual in _electricRequiredVisuals) visual.SetActive(!IsPowered);
    }

    void ReturnCamera()
    {
        // Does nothing unless PowerUp took the camera, so OnServiceStop can call it at any time
        // and the event is not raised twice.
        if (!_hasCamera) return;
        _hasCamera = false;
        _returnToDefaultTargetEvent.Raise(Actor, _tempFollow);
        _tempFollow.OrNull()?.sceneObject.SetActive(false);
    }
}
