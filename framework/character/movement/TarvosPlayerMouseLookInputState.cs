namespace Norvane;

/// <summary>
/// Lets the player look around with the mouse. It moves two targets around the actor, which the camera follows, and locks the cursor until
/// it exits.
/// </summary>
public class TarvosPlayerMouseLookInputState : MonoStateComponent
{
    [Authored] ConfiguredUpdateField _calculateInput = new();
    [Authored] ConfiguredUpdateField _cameraUpdate = new();
    /// <summary>The camera looks at the height of this bone.</summary>
    [Authored] HumanBone _lookPositionPivotBone = HumanBone.Chest;
    [Authored] Vector3 _lookPositionOffset;
    [Authored] Vector3 _followPositionOffset = new(0, 0, -1);
    [Authored, Resolved] DSGetter<MoveInputDataSet> _moveInputData = new();
    [Authored, Resolved] DSGetter<TarvosAnimatedCharacterDataSet> _animatedCharData = new();
    [Authored, Resolved] DSVarGetter<Transform> _cameraFollowTarget = new();
    [Authored, Resolved] DSVarGetter<Transform> _cameraLookAtTarget = new();
    [Authored] DSVarGetter<Transform> _mainCameraTransform = new();
    /// <summary>If true, the rig of the main camera is updated together with the targets.</summary>
    [Authored] bool _updateCameraPosition;
    [Authored] CameraRig? _cameraBrain;
    [Authored] float _rotationSensitivity = 3;
    [Authored] float _pitchMinLimit = -75;
    [Authored] float _pitchMaxLimit = 75;
    float _yaw, _pitch;
    Transform _lookPositionBoneTransform = null!;
    float _yPosition;
    /// <summary>Destroyed when the state exits.</summary>
    [Authored] SceneObject? _lookPositionObject;

    public Transform CameraFollowTarget => Actor.GetFinalMoveTransform();

    Quaternion View => Rotations.FromEuler(new(_pitch, _yaw, 0));

    protected override void OnEnter()
    {
        base.OnEnter();
        var animator = _animatedCharData.Required.Animator!;
        _lookPositionBoneTransform = animator.FindBone(_lookPositionPivotBone)!;
        if (_updateCameraPosition) _cameraBrain = _mainCameraTransform.Get(Actor)!.Value.GetComponent<CameraRig>();

        var wasLocked = Cursor.IsLocked;
        Cursor.IsLocked = true;
        // Otherwise the player could not press anything afterwards.
        UntilExit(() => Cursor.IsLocked = wasLocked);

        var angles = animator.transform.EulerAngles;
        // Angles go from 0 to 360, so looking up slightly would otherwise count as looking down as far as possible.
        (_yaw, _pitch) = (angles.Y, MathF.IEEERemainder(angles.X, 360));
        _yPosition = _lookPositionBoneTransform.Position.Y - animator.transform.Position.Y;
        _calculateInput.RegisterUpdate(this, CalculateInput);
        _cameraUpdate.RegisterUpdate(this, UpdateCamera);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _calculateInput.UnregisterUpdate(this, CalculateInput);
        _cameraUpdate.UnregisterUpdate(this, UpdateCamera);
        if (!Actor.IsBeingDestroyed && _lookPositionObject.IsAlive()) Objects.Destroy(_lookPositionObject);
    }

    void CalculateInput()
    {
        if (Cursor.IsLocked)
        {
            _yaw += _rotationSensitivity * InputAxes.Get("Mouse X");
            _pitch = Math.Clamp(WrapOnce(_pitch - _rotationSensitivity * InputAxes.Get("Mouse Y")), _pitchMinLimit, _pitchMaxLimit);
        }
        _moveInputData.Required.LookInputDirection = Vector3.Transform(Vector3.UnitZ, View);
    }

    static float WrapOnce(float degrees) => degrees < -360 ? degrees + 360 : degrees > 360 ? degrees - 360 : degrees;

    void UpdateCamera()
    {
        var view = View;
        var follow = _cameraFollowTarget.Value;
        follow.SetPositionAndRotation(
            CameraFollowTarget.Position + new Vector3(0, _yPosition, 0) + Vector3.Transform(_followPositionOffset, view), view);
        _cameraLookAtTarget.Value.SetPositionAndRotation(follow.TransformPoint(_lookPositionOffset), view);
        if (_cameraBrain.IsAlive()) _cameraBrain.UpdateNow();
    }
}
