namespace Blastrix;

/// <summary>
/// Forwards the player's steering to the crawling movement, which only climbs walls that the unit is steered against. When steered straight
/// up, the unit is also steered towards the wall next to it, so that "up" alone is enough for climbing.
/// </summary>
public class State_LeanToWall : MonoStateComponent
{
    /// <summary>If the player steers further to the side than this, the direction is not changed.</summary>
    const float SteepestSide = 0.25f;
    /// <summary>The largest distance at which the wall is detected.</summary>
    const float Reach = 0.9f;
    /// <summary>How long it keeps steering towards the wall after its end, in seconds. This moves the unit over the edge.</summary>
    const float Memory = 0.3f;

    static readonly int _ground = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.Environment);
    static readonly Vector2 _upAndSideways = Vector2.Normalize(Vector2.One);

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataSet = new();
    [Authored, Resolved] DSGetter<DS_InputDataset> _steering = new();
    [Authored, Resolved] DSGetter<DS_InputDataset> _crawlSteering = new();
    int _side;
    float _feltAt;

    protected override void OnEnter()
    {
        base.OnEnter();
        _side = 0;
        RegisterUpdate(UpdateMode.FixedUpdate, HandOn);
    }

    void HandOn()
    {
        var (from, to) = (_steering.Required, _crawlSteering.Required);
        (to.HasInput, to.HasDirectionalInput, to.Input) = (from.HasInput, from.HasDirectionalInput, from.Input);
        to.InputDirection = from.HasDirectionalInput && from.InputDirection.Y > 0 && MathF.Abs(from.InputDirection.X) < SteepestSide
            && FindWall() is not 0 and var side ? new(side * _upAndSideways.X, _upAndSideways.Y) : from.InputDirection;
    }

    int FindWall()
    {
        var (left, right) = (GapTo(-1), GapTo(1));
        if (MathF.Min(left, right) < Reach)
        {
            // Between two walls, keep the current one.
            if (_side == 0 || (_side < 0 ? left : right) > Reach) _side = left < right ? -1 : 1;
            _feltAt = Clock.Now;
        }
        else if (Clock.Now - _feltAt > Memory) _side = 0;
        return _side;
    }

    float GapTo(int side)
    {
        var radius = _physicsDataSet.Required.CircleCollider!.Radius;
        var wall = Physics.CircleCast(_physicsDataSet.Required.Rigidbody!.Position, radius / 2, new(side, 0), radius / 2 + Reach, _ground);
        return wall ? wall.Distance - radius / 2 : float.PositiveInfinity;
    }
}
