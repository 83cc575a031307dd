/*
 * Each turn picks one of five fixed directions, holds it to aim, then releases it and waits out
 * the flight. Near a rock it needs free space that way; elsewhere it wants the lowest solid point.
 */
namespace Blastrix;

/// <summary>Crosses the Moon's void: it steers away from a rock that it has reached, and then hooks the lowest target in reach.</summary>
sealed class CrossVoid : Skill
{
    const float TimeToAim = 0.8f, TimeToFly = 1.3f, HookReach = 14, Clearance = 2;

    static readonly Vector2[] _directions = [.. new[] { 0, 45, -45, 90, -90 }.Select(degrees => (-Vector2.UnitY).Rotate(degrees))];
    static readonly int _solid =
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Environment, BrixLayersHelper.KnownLayers.ForeGround);

    public override bool IsDue => PlayerStatus.IsInRun && PlayerStatus.Unit.ExplosionBlockers.Count > 0
        && BRIXPlayerHelper_Blastrix.BlastrixActor!.sceneObject.GetComponentsInChildren<State_VoidEffect>().Any(effect => effect.IsRunning);

    public override async Task Act()
    {
        var place = PlayerStatus.Position;
        // False sorts first, so ways leading further from X = 0 come last: at X = 5, right is
        // tried after down and left.
        if (BRIXPlayerHelper_Blastrix.BlastrixActor!.ContainsTag("NearVoidRock"))
            Hands.Steer(_directions.OrderBy(way => way.X * place.X > 0)
                .FirstOrDefault(way => !Physics.CircleCast(place, 0.25f, way, Clearance, _solid), Vector2.UnitY));
        else Hands.Steer(_directions.MinBy(HeightOfTarget));
        await Hands.Wait(TimeToAim);
        Hands.Steer(Vector2.Zero);
        await Hands.Wait(TimeToFly);

        // A miss counts as 0, so a hit at -310 beats it; if all miss, the tie goes to straight
        // down, the first direction.
        float HeightOfTarget(Vector2 way) =>
            Physics.Raycast(place, way, HookReach, _solid) is { IsHit: true } hit ? hit.Point.Y : 0;
    }
}
