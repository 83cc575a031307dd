namespace Blastrix;

/// <summary>Crosses the Moon's void: it steers clear of a rock that it has reached, and then hooks the lowest thing in reach.</summary>
sealed class CrossVoid : Skill
{
    const float TimeToAim = 0.8f, TimeToFly = 1.3f, HookReach = 14, Clearance = 2;

    static readonly Vector2[] directions = [.. new[] { 0, 45, -45, 90, -90 }.Select(degrees => (-Vector2.UnitY).Rotate(degrees))];
    static readonly int solid = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Environment, BrixLayersHelper.KnownLayers.ForeGround);

    public override bool IsDue => PlayerStatus.IsInRun && PlayerStatus.Unit.ExplosionBlockers.Count > 0
        && Objects.FindAll<State_VoidEffect>().Exists(effect => effect.IsRunning);

    public override async Task Act()
    {
        var place = PlayerStatus.Position;
        Hands.Steer(BRIXPlayerHelper_Blastrix.BlastrixActor!.ContainsTag("NearVoidRock")
            ? directions.FirstOrDefault(way => !Physics.CircleCast(place, 0.25f, way, Clearance, solid), Vector2.UnitY)
            : directions.MinBy(way => Physics.Raycast(place, way, HookReach, solid) is { IsHit: true } hit ? hit.Point.Y : 0));
        await Hands.Wait(TimeToAim);
        Hands.Steer(Vector2.Zero);
        await Hands.Wait(TimeToFly);
    }
}
