namespace Blastrix;

/// <summary>Jumps shortly before an enemy's wind-up ends, whatever the scripted player is doing.</summary>
sealed class Reflexes(Hands hands)
{
    /// <summary>Attacks are announced at least 0.8 s ahead.</summary>
    const float Delay = 0.5f;
    const float ClawReach = 2.5f, TurretReach = 6;

    float? _alarmedAt;

    /// <summary>Call it once per frame. Disabled in the maze, where a jump could end in another corridor.</summary>
    public void Tick()
    {
        if (!PlayerStatus.IsInRun || hands.Uses == PlayerDevices.Mouse || !IsThreatened() || CrossMaze.IsInside) _alarmedAt = null;
        else if (Clock.Now - (_alarmedAt ??= Clock.Now) >= Delay && PlayerStatus.CanUse("JumpAbility"))
        {
            Devices.Set(Key.Digit1, true);
            Devices.Set(Key.Digit1, false);
            _alarmedAt = float.PositiveInfinity;
        }
    }

    // Bosses have their own skill.
    static bool IsThreatened()
    {
        if (ActorUtility.GetGlobalList("Enemy") is not { Count: > 0 } enemies || FightBosses.Boss is not null) return false;
        return enemies.Any(enemy => enemy.IsAlive() && enemy.ContainsTag("Attacking")
            && FightEnemies.WayTo(enemy).Length() < (enemy is Actor_EnemyTurret ? TurretReach : ClawReach));
    }
}
