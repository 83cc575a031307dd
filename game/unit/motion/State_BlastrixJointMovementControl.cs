/*
 * Rolls the unit with torque while its module is in control, not frozen, steered and fuelled. On
 * the first enter, AddJoints puts a ring of hinge joints on the unit's body, each with a
 * JointEventProvider, and _angleJointMap keeps them for later enters. In each physics step, Roll
 * sends a short ray outwards through each joint that has no living body and passes a body that it
 * hits to JointTo. Roll leaves the joints disabled, so it is the torque that moves the unit.
 */
namespace Blastrix;

/// <summary>A crawl that rolls the unit with torque. A ring of joints on its edge records the bodies that it touches.</summary>
[Toolkit]
public class State_BlastrixJointMovementControl : MonoStateComponent
{
    const int DegreesPerJoint = 10;
    const float Threshold = 0.01f, Reach = 0.1f, BreakForce = 1, Torque = 100;

    static readonly int _rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataSet = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<DS_InputDataset> _movementInput = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<DS_BlastrixMovementModule_Default> _movementDataSet = new();
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _movementSpeed = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _fuel = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    /// <summary>
    /// The key is the joint's angle in degrees on the unit itself, before the body's rotation is
    /// added.
    /// </summary>
    readonly Dictionary<int, JointEventProvider> _angleJointMap = [];

    Body Body => _physicsDataSet.Required.Rigidbody!;
    float Radius => _physicsDataSet.Required.CircleCollider!.Radius;

    protected override void OnEnter()
    {
        base.OnEnter();
        // The joints outlive the state, so entering again must not add a second ring.
        if (_angleJointMap.Count == 0) AddJoints();
        RegisterUpdate(UpdateMode.FixedUpdate, Roll);
    }

    void AddJoints()
    {
        // Gives 36 joints, at 0, 10, 20 and so on up to 350 degrees; 360 would repeat the first.
        for (var angle = 0; angle < 360; angle += DegreesPerJoint)
        {
            var joint = Body.sceneObject.AddComponent<HingeJoint>();
            // An enabled joint without a connected body would pull the unit to the world's origin.
            (joint.enabled, joint.FindsConnectedAnchor, joint.Anchor) = (false, false, Vector2.UnitX.Rotate(angle) * Radius);
            var provider = _angleJointMap[angle] = Body.sceneObject.AddComponent<JointEventProvider>();
            (provider.AttachedJoint, provider.AngleIndex) = (joint, angle);
        }
    }

    void Roll()
    {
        var (module, input) = (_movementDataSet.Required, _movementInput.Required);
        if (!module.IsControlling || module.IsMovementFrozen || !input.HasDirectionalInput || input.Input <= Threshold
            || _fuel.Required.Current <= 0)
        {
            module.AppliedVelocityDirection = default;
            return;
        }
        foreach (var (angle, provider) in _angleJointMap)
        {
            provider.AttachedJoint.BreakForce = BreakForce;
            // The anchors turn with the body, so its rotation is added: at 30 degrees, the joint
            // of 10 looks towards 40. The ray starts at the centre and ends 0.1 outside the edge.
            if (!provider.IsJointed
                && Physics.Raycast(Body.Position, Vector2.UnitX.Rotate(angle + Body.Rotation), Radius + Reach, _rock).Body is { } touched)
                provider.JointTo(touched);
            provider.AttachedJoint.enabled = false;
        }
        // Only the sign of X picks the sense of rotation, and straight up counts as positive. An
        // input of 0.5 at a speed of 4 gives 100 * 0.5 * 4 = 200.
        Body.AddTorque((input.InputDirection.X >= 0 ? Torque : -Torque) * input.Input * _movementSpeed.Required.Current);
    }
}

/// <summary>
/// Connects and disconnects one joint of the ring. A sprite on its object, if any, is green while connected and red afterwards.
/// </summary>
[Toolkit]
public class JointEventProvider : Component, IJointListener
{
    static readonly Color _connected = new(0, 1, 0, 1), _parted = new(1, 0, 0, 1);

    [RunTime] public Action<HingeJoint>? onJointBreak2D;
    public HingeJoint AttachedJoint;
    public int AngleIndex;
    SpriteRenderer? _spriteRenderer;

    public Body? ConnectedBody => AttachedJoint.ConnectedBody;
    /// <summary>
    /// A destroyed body counts as no connection, so Roll can fill the place again.
    /// </summary>
    public bool IsJointed => ConnectedBody.IsAlive();

    protected override void WhenCreated() => _spriteRenderer = GetComponent<SpriteRenderer>();

    public void JointTo(Body target)
    {
        AttachedJoint.ConnectedBody = target;
        _spriteRenderer?.Color = _connected;
    }

    /// <summary>
    /// Does not raise onJointBreak2D, which WhenJointBroke does.
    /// </summary>
    public void BreakJoint()
    {
        AttachedJoint.ConnectedBody = null;
        _spriteRenderer?.Color = _parted;
    }

    void IJointListener.WhenJointBroke(HingeJoint joint)
    {
        onJointBreak2D?.Invoke(joint);
        _spriteRenderer?.Color = _parted;
    }
}
