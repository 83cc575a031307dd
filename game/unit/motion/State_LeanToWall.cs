namespace Blastrix;

/// <summary>
/// Forwards the player's steering to the crawling movement, which only climbs walls that the unit is steered against. When steered straight
/// up, the unit is also steered towards the wall next to it, so that "up" alone is enough for climbing. If it gets stuck below a bump, it
/// tries the opposite wall.
/// </summary>
public class State_LeanToWall : MonoStateComponent
{
    /// <summary>If the player steers further to the side than this, the direction is not changed.</summary>
    const float SteepestSide = 0.25f;
    /// <summary>The largest distance at which the wall is detected.</summary>
    const float Reach = 0.9f;
    /// <summary>How long it keeps steering towards the wall after its end, in seconds. This moves the unit over the edge.</summary>
    const float Memory = 0.3f;
    /// <summary>The width of a shaft that the unit can cross, and the seconds for which it is then steered to the opposite wall.</summary>
    const float ShaftWidth = 2.5f, CrossingTime = 1;
    /// <summary>The unit is stuck if it does not rise by this much within this time, in seconds.</summary>
    const float MinRise = 0.3f, Patience = 0.8f;

    static readonly int _ground =
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.Environment);
    static readonly Vector2 _upAndSideways = Vector2.Normalize(Vector2.One);

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataSet = new();
    [Authored, Resolved] DSGetter<DS_InputDataset> _steering = new();
    [Authored, Resolved] DSGetter<DS_InputDataset> _crawlSteering = new();
    int _side;
    float _feltAt, _height, _roseAt, _crossesUntil;

    float Height => _physicsDataSet.Required.Rigidbody!.Position.Y;

    protected override void OnEnter()
    {
        base.OnEnter();
        Forget();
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
        if (Clock.Now < _crossesUntil) return _side;
        if (Clock.Now - _feltAt > Memory) Forget();
        var (left, right) = (GapTo(-1), GapTo(1));
        if (MathF.Min(left, right) > Reach) return _side;

        _feltAt = Clock.Now;
        if (IsStuck() && MathF.Max(left, right) < ShaftWidth) Cross();
        // Between two walls, keep the current one.
        else if (_side == 0 || (_side < 0 ? left : right) > Reach) _side = left < right ? -1 : 1;
        return _side;
    }

    void Forget() => (_side, _height, _crossesUntil) = (0, float.NegativeInfinity, 0);

    bool IsStuck()
    {
        if (Height > _height + MinRise) (_height, _roseAt) = (Height, Clock.Now);
        return Clock.Now - _roseAt > Patience;
    }

    void Cross()
    {
        (_side, _height) = (-_side, float.NegativeInfinity);
        _feltAt = _crossesUntil = Clock.Now + CrossingTime;
    }

    float GapTo(int side)
    {
        var radius = _physicsDataSet.Required.CircleCollider!.Radius;
        var wall = Physics.CircleCast(_physicsDataSet.Required.Rigidbody!.Position, radius / 2, new(side, 0),
            radius / 2 + ShaftWidth, _ground);
        return wall ? wall.Distance - radius / 2 : float.PositiveInfinity;
    }
}
