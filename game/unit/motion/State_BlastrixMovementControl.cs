namespace Blastrix;

/// <summary>
/// The crawl: finds the ground in the steering direction with rays and pushes the unit along it, so that it can move over floors, up walls
/// and across ceilings.
/// </summary>
public class State_BlastrixMovementControl : MonoStateComponent
{
    /// <summary>With less input than this, the unit rests.</summary>
    const float Threshold = 0.01f;
    const int Feelers = 7;
    /// <summary>The length of the rays outside the unit.</summary>
    const float Reach = 0.05f;
    /// <summary>For this time after a blast, the unit keeps its height instead of climbing out of the new hole.</summary>
    const float LevelSeconds = 1;

    static readonly int _ground =
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.Environment);

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataSet = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<DS_InputDataset> _movementInput = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<DS_BlastrixMovementModule_Default> _movementDataSet = new();
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _movementSpeed = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _fuel = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved(Optional = true)] DSGetter<DS_Blastrix> _blastrix = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);

    BasePhysicsDataSet _physics = null!;
    DS_InputDataset _input = null!;
    DS_BlastrixMovementModule_Default _module = null!;

    public float MovementSpeed => _movementSpeed.Required.Current;
    public float VerticalMovementSpeed => _module.VerticalMovementSpeedMultiplier;

    protected override void OnGetData()
    {
        base.OnGetData();
        _physics = _physicsDataSet.Required;
        _input = _movementInput.Required;
        _module = _movementDataSet.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.FixedUpdate, Crawl);
    }

    void Crawl()
    {
        if (!CanMove)
        {
            _module.AppliedVelocityDirection = default;
            return;
        }
        var body = _physics.Rigidbody!;
        var speed = MovementSpeed;
        body.SetVelocity(Math.Clamp(body.Velocity.X, -speed, speed), body.Velocity.Y);

        var steering = _input.InputDirection.X * _input.Input;
        var along = FeelGround(body.Position, steering < 0 ? -_module.MovementRayAngle : _module.MovementRayAngle)
            .Rotate(steering > 0 ? 45 : -45);
        var rise = Math.Min(along.Y, SteepestRise(_input.InputDirection.Y));
        var direction = new Vector2(steering * MathF.Abs(along.X), rise * VerticalMovementSpeed);
        var force = direction * _module.MovementAcceleration;
        body.AddForce(force);
        _module.LastAppliedForce = force;
        _module.AppliedVelocityDirection = direction;
    }

    bool CanMove => _module is { IsControlling: true, IsMovementFrozen: false }
        && _input is { HasDirectionalInput: true, Input: > Threshold }
        && _fuel.Required.Current > 0 && MovementSpeed > 0;

    // It climbs less while it digs, and when the player steers downwards. Otherwise all tunnels would go up.
    float SteepestRise(float steeredUp) =>
        Clock.Now - _blastrix.Data?.LastUsableItemUseTime < LevelSeconds ? 0.1f + steeredUp : 1 + 2 * steeredUp;

    // Searches from the ceiling in front down to the floor, and returns the steepest ground in reach. In the air, returns straight down.
    Vector2 FeelGround(Vector2 position, float step)
    {
        var felt = -Vector2.UnitY;
        var radius = _physics.CircleCollider!.Radius;
        for (var feeler = Feelers; feeler > 0; feeler--)
        {
            var direction = (-Vector2.UnitY).Rotate(feeler * step);
            if (!Physics.Raycast(position, direction, radius + Reach, _ground)) continue;
            felt = direction;
            break;
        }
        // The unit would get stuck at an edge between two rays.
        var edge = Physics.CircleCast(position, radius * 0.95f, new(MathF.Sign(step), 0), Reach, _ground);
        return edge && edge.Normal.Y > 0 && -edge.Normal.Y > felt.Y ? -edge.Normal : felt;
    }
}
