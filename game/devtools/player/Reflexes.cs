namespace Blastrix;

/// <summary>Jumps shortly before an enemy's wind-up ends, whatever the scripted player is doing.</summary>
sealed class Reflexes(Hands hands)
{
    /// <summary>Attacks are announced at least 0.8 s ahead.</summary>
    const float Delay = 0.5f;
    const float ClawReach = 2.5f, TurretReach = 6;

    float? _alarmedAt;
    bool _isJumpArmed;

    /// <summary>Call it once per frame. Disabled in the maze, where a jump could end in another corridor.</summary>
    public void Tick()
    {
        if (_isJumpArmed) Press(Key.Space);
        _isJumpArmed = false;
        if (!PlayerStatus.IsInRun || hands.Uses == PlayerDevices.Mouse || !IsThreatened() || CrossMaze.IsInside) _alarmedAt = null;
        else if (Clock.Now - (_alarmedAt ??= Clock.Now) >= Delay && PlayerStatus.CanUse("JumpAbility"))
        {
            Press(Key.Digit1);
            (_alarmedAt, _isJumpArmed) = (float.PositiveInfinity, true);
        }
    }

    static void Press(Key key)
    {
        Devices.Set(key, true);
        Devices.Set(key, false);
    }

    // Bosses have their own skill.
    static bool IsThreatened()
    {
        if (ActorUtility.GetGlobalList("Enemy") is not { Count: > 0 } enemies || FightBosses.Boss is not null) return false;
        return enemies.Any(enemy => enemy.IsAlive() && enemy.ContainsTag("Attacking")
            && FightEnemies.WayTo(enemy).Length() < (enemy is Actor_EnemyTurret ? TurretReach : ClawReach));
    }
}
