namespace Blastrix;

/// <summary>Plays the first run as its tutorials ask: digs to whatever they mark, then uses up its bombs.</summary>
sealed class TakeFirstLessons : Skill
{
    const float Beside = 0.4f, BlastReach = 1.2f;

    public override bool IsDue => PlayerStatus.IsInRun && GlobalDataSets.GetDataSet<DS_TutorialPersistent>().ShouldReleaseOnStart;

    static Transform? Marked => Objects.FindAll<SinksWithoutGround>()
        .Where(prop => prop.GetComponentInChildren<SpriteRenderer>() is not null)
        .Select(prop => prop.transform)
        .MinBy(prop => Vector2.Distance(prop.Position.XY(), PlayerStatus.Position));

    public override async Task Act()
    {
        if (PlayerStatus.DefaultBombsLeft == 0) Round.Ending = RunEnding.OutOfBombs;
        var from = PlayerStatus.Position;
        var way = (Marked?.Position.XY() ?? new(from.X < 4 ? 12 : -4, -6)) - from;
        Hands.Steer(from.Y > 0 && Math.Abs(way.X) > Beside ? way with { Y = 0 } : way);
        await Hands.Wait(0.35f);
        var isBlocked = Vector2.Dot(PlayerStatus.Position - from, Vector2.Normalize(way)) < 0.25f;
        if (isBlocked || way.Length() < BlastReach || Marked is null) await Hands.Tap(Key.Space);
    }
}
