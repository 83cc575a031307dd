namespace Blastrix;

/// <summary>
/// Crosses the Moon's void: it steers away from a rock that it has reached, and then hooks the lowest target in reach, except where it was
/// stuck before.
/// </summary>
sealed class CrossVoid : Skill
{
    const float TimeToAim = 0.8f, TimeToFly = 1.3f, HookReach = 14, Clearance = 2;
    const float TrapSize = 4;
    const int MaxFutileTurns = 3;

    static readonly Vector2[] _directions = [.. new[] { 0, 45, -45, 90, -90 }.Select(degrees => (-Vector2.UnitY).Rotate(degrees))];
    static readonly int _solid =
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Environment, BrixLayersHelper.KnownLayers.ForeGround);

    readonly List<Vector2> _traps = [];
    (float Depth, int FutileTurns) _record;

    public override bool IsDue => PlayerStatus.IsInRun && PlayerStatus.Unit.ExplosionBlockers.Count > 0
        && BRIXPlayerHelper_Blastrix.BlastrixActor!.sceneObject.GetComponentsInChildren<State_VoidEffect>().Any(effect => effect.IsRunning);

    public override async Task Act()
    {
        var place = PlayerStatus.Position;
        _record = Math.Abs(PlayerStatus.Depth - _record.Depth) > 2 ? (PlayerStatus.Depth, 0) : (_record.Depth, _record.FutileTurns + 1);
        // If it is stuck between a rock and the wall, try one direction after the other.
        if (_record.FutileTurns == MaxFutileTurns + 1) _traps.Add(place);
        if (_record.FutileTurns > MaxFutileTurns) Hands.Steer(Vector2.UnitY.Rotate(45 * _record.FutileTurns * Math.Sign(place.X)));
        else if (BRIXPlayerHelper_Blastrix.BlastrixActor!.ContainsTag("NearVoidRock"))
            Hands.Steer(_directions.OrderBy(way => way.X * place.X > 0)
                .FirstOrDefault(way => !Physics.CircleCast(place, 0.25f, way, Clearance, _solid), Vector2.UnitY));
        else Hands.Steer(_directions.MinBy(HeightOfTarget));
        await Hands.Wait(TimeToAim);
        Hands.Steer(Vector2.Zero);
        await Hands.Wait(TimeToFly);

        float HeightOfTarget(Vector2 way) =>
            Physics.Raycast(place, way, HookReach, _solid) is { IsHit: true } hit && !IsTrap(hit.Point) ? hit.Point.Y : 0;
    }

    bool IsTrap(Vector2 place) => _traps.Exists(trap => Vector2.Distance(trap, place) < TrapSize);
}
