using System.Runtime.CompilerServices;

namespace Blastrix;

/// <summary>
/// Fights everything in the group "Enemy" that is near and visible: it drives up, throws a bomb, and retreats from a wind-up. A skill for a
/// special enemy can derive from it, or call <see cref="Strike"/>.
/// </summary>
class FightEnemies : Skill
{
    const float Sight = 5, HighestClimb = 2.5f;
    /// <summary>From the unit's centre to the enemy's outline. A bomb lands half a unit ahead and has a damage radius of 0.6.</summary>
    const float BombReach = 0.95f;
    const float BombInterval = 0.6f, LongestApproach = 1.5f, Patience = 12;
    /// <summary>With a lower share of its health, the unit avoids enemies.</summary>
    const float MinHealth = 0.5f;

    static readonly int _rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround)
        | BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Environment);

    /// <summary>Weak, because an enemy would keep its whole map in memory.</summary>
    readonly ConditionalWeakTable<IActor, Effort> _efforts = [];
    float _lastBomb = float.NegativeInfinity;

    public override bool IsDue => PlayerStatus.IsInRun && PlayerStatus.DefaultBombsLeft > 0 && Target is not null;

    /// <summary>The living enemies, nearest first.</summary>
    public static IEnumerable<IActor> Enemies => (ActorUtility.GetGlobalList("Enemy") ?? [])
        .Where(enemy => enemy.IsAlive() && enemy.IsRunning && HealthOf(enemy) > 0).OrderBy(enemy => WayTo(enemy).Length());

    protected virtual IActor? Target =>
        PlayerStatus.HealthShare < MinHealth ? null : Enemies.FirstOrDefault(enemy => IsInSight(enemy) && !IsHopeless(enemy));

    public override async Task Act()
    {
        if (Target is not { } enemy) return;
        var (start, health) = (Clock.RealNow, HealthOf(enemy));
        await Strike(enemy);
        var wasted = _efforts.TryGetValue(enemy, out var effort) && effort.Health == health ? effort.Seconds : 0;
        _efforts.AddOrUpdate(enemy, new(health, wasted + Clock.RealNow - start));
    }

    /// <summary>Drives at the enemy for a moment, and throws one bomb if it gets close enough. Returns whether it did.</summary>
    public async Task<bool> Strike(IActor enemy)
    {
        var bombBefore = _lastBomb;
        for (var end = Clock.RealNow + LongestApproach; Clock.RealNow < end && PlayerStatus.IsInRun
            && enemy.IsRunning; await Hands.NextFrame)
        {
            var way = WayTo(enemy);
            var isLoaded = Clock.RealNow > _lastBomb + BombInterval;
            Hands.Steer(isLoaded || !enemy.ContainsTag("Attacking") ? way : new(-way.X, 0));
            if (!isLoaded || way.Length() > BombReach) continue;
            await Hands.Wait(0.05f);
            await Hands.Tap(Key.Space);
            _lastBomb = Clock.RealNow;
            break;
        }
        Hands.Steer(Vector2.Zero);
        return _lastBomb != bombBefore;
    }

    /// <summary>The vector from the unit to the nearest point of the enemy.</summary>
    public static Vector2 WayTo(IActor enemy) =>
        (enemy.TryGetDataSet<BasePhysicsDataSet>()?.Collider?.ClosestPoint(PlayerStatus.Position) ?? enemy.MovementTransform.Position.XY())
        - PlayerStatus.Position;

    static float HealthOf(IActor enemy) => enemy.TryGetDataSet<NumericAttributeDataSet>()?.Current ?? 0;

    static bool IsInSight(IActor enemy) => WayTo(enemy) is var way && way.Length() < Sight && way.Y < HighestClimb
        && (way.Length() < BombReach || !Physics.Raycast(PlayerStatus.Position, Vector2.Normalize(way), way.Length(), _rock));

    /// <summary>True for an enemy that it has not been able to damage for some time.</summary>
    bool IsHopeless(IActor enemy) => _efforts.TryGetValue(enemy, out var effort) && effort.Health == HealthOf(enemy)
        && effort.Seconds > Patience;

    sealed record Effort(float Health, float Seconds);
}
