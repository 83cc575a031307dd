namespace Blastrix;

/// <summary>While digging for ore, uses the sonar now and then, and the magnet where there is ore nearby.</summary>
sealed class UseAbilities : Skill
{
    const float SonarPause = 90, MagnetPause = 30;
    const int MagnetReach = 2, MinCellsWithOre = 4;

    float _nextPing, _nextPull;

    public override bool IsDue => PlayerStatus.IsInRun && (WantsSonar || WantsMagnet);

    bool WantsSonar => Clock.RealNow > _nextPing && PlayerStatus.CanUse("SonarAbility");
    bool WantsMagnet => Clock.RealNow > _nextPull && PlayerStatus.CanUse("MagnetAbility")
        && Player.Mine.CellsWithOreAround(MineMemory.CellOf(PlayerStatus.Position), MagnetReach) >= MinCellsWithOre;

    public override async Task Act()
    {
        var isSonar = WantsSonar;
        if (isSonar) _nextPing = Clock.RealNow + SonarPause;
        else _nextPull = Clock.RealNow + MagnetPause;

        Hands.Steer(Vector2.Zero);
        var button = isSonar ? "SonarButton/Look" : "MagnetButton/Look";
        if (!Hands.CanPush(button)) await Hands.Tap(Key.Q);
        if (await Hands.Push(button, patience: 1)) await Hands.Wait(1);
        if (PlayerStatus.IsInRun) Player.Mine.Look();
    }
}
