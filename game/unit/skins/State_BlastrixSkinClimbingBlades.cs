/*
 * Feels for rock on both sides of the unit in each physics step and passes the result to
 * IsBladeActive, which forwards only changes to the saw. The saw is an actor of its own: entry
 * starts it and hangs it on the unit's body, and exit retracts it, stops it and takes it back
 * under this state's actor.
 */
namespace Blastrix;

/// <summary>Extends blades while the unit is steered along rock on its left or right side, unless a bomb is active.</summary>
public class State_BlastrixSkinClimbingBlades : MonoStateComponent
{
    static readonly int _rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataSet = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_InputDataset> _movementInput = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_Blastrix> _playerBombDataSet = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] SawBlades _sawBlades;
    /// <summary>In degrees from straight down, on both sides.</summary>
    [Authored] float _rayAngle = 75;
    [Authored] float _rayLength = 0.5f;
    /// <summary>
    /// World directions, computed on entry and not turned by the rolling body. An angle of 75 makes
    /// them point 15 degrees below the horizontal.
    /// </summary>
    Vector2 _rightDir, _leftDir;

    public bool IsBladeActive
    {
        get;
        set
        {
            // The value is assigned in each physics step, but the blades need a command only when
            // it changes.
            if (field == value) return;
            field = value;
            if (value) _sawBlades.ActivateBlades();
            else _sawBlades.DeactivateBlades();
        }
    }

    Body Body => _physicsDataSet.Required.Rigidbody!;

    protected override void OnEnter()
    {
        base.OnEnter();
        Actor.StartTransientUsedActor(_sawBlades);
        _sawBlades.transform.SetParent(Body.transform, keepWorldPose: false);
        (_sawBlades.transform.LocalPosition, _sawBlades.transform.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        (_rightDir, _leftDir) = ((-Vector2.UnitY).Rotate(_rayAngle), (-Vector2.UnitY).Rotate(-_rayAngle));
        RegisterUpdate(UpdateMode.FixedUpdate, FeelForRock);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // The saw hangs on the unit's body during the state, so it can be destroyed before this
        // exit.
        if (!_sawBlades.IsAlive()) return;
        // Must be reset here: if it stayed true, the first contact after the next entry would
        // count as no change and the blades would stay in.
        IsBladeActive = false;
        _sawBlades.StopIfNot();
        _sawBlades.transform.SetParent(Actor.transform, keepWorldPose: false);
    }

    /// <summary>
    /// The cheap conditions come first, so rays are cast only when they can matter, and the second
    /// only if the first misses.
    /// </summary>
    void FeelForRock() => IsBladeActive = _movementInput.Required.HasDirectionalInput
        && _playerBombDataSet.Required.ActiveUsableInstance is null && (Touches(_rightDir) || Touches(_leftDir));

    bool Touches(Vector2 direction) => Physics.Raycast(Body.Position, direction, _rayLength, _rock);
}
