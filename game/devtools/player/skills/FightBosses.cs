namespace Blastrix;

/// <summary>
/// Fights a boss with the gun of its arena. On the ground it shoots from a few steps away and rolls away from every wind-up. In flight it
/// stays out of reach of the whip and avoids shots and marked areas.
/// </summary>
sealed class FightBosses : Skill
{
    const float GroundDistance = 4.5f, FlightDistance = 11.5f;
    /// <summary>Both arenas are centred on the map; further out is a wall.</summary>
    const float ArenaHalfWidth = 16;
    const float FlightHeight = 5, FlightSpeed = 5, SafeDistance = 1.6f;
    const float Turn = 0.5f, ReactionTime = 0.12f, TimeToWatchAShot = 0.6f;

    static readonly Vector2[] _directions = [.. Enumerable.Range(0, 8).Select(i => Vector2.UnitX.Rotate(45 * i))];

    float _side = -1;

    public static IActor? Boss => ActorUtility.GetGlobalList("AliveBoss")?.FirstOrDefault();

    /// <summary>The areas that an attack is about to hit.</summary>
    static List<BoxCollider> Marks => Pooled<BoxCollider>().FindAll(box => box.transform.Find("Progress") is not null);

    public override bool IsDue => PlayerStatus.IsInRun && Boss is not null;

    public override async Task Act()
    {
        for (var end = Clock.RealNow + Turn; Clock.RealNow < end && Boss is { } boss; await Hands.NextFrame)
        {
            var way = boss.MovementTransform.Position.XY() - PlayerStatus.Position;
            if (PlayerStatus.Unit.SelectedBombKey?.name == "BossGun") await Roll(boss, way);
            else await Fly(way);
        }
        if (Boss is null) Hands.Steer(Vector2.Zero);
    }

    async Task Roll(IActor boss, Vector2 way)
    {
        var towards = Vector2.UnitX * MathF.Sign(way.X);
        var distance = MathF.Abs(way.X);
        ChooseSide(way, GroundDistance + 3);
        var isOnWrongSide = towards.X == _side;
        var canShoot = boss.ContainsTag("Exposed") && !isOnWrongSide && Dodge(false) == 0;
        if (boss.ContainsTag("Attacking") && !canShoot)
        {
            Hands.Steer(Vector2.UnitX * Dodge(distance < GroundDistance || isOnWrongSide));
            await Hands.Wait(ReactionTime);
        }
        else if (isOnWrongSide || distance < GroundDistance - 1.5f) Hands.Steer(Vector2.UnitX * _side);
        else
        {
            Hands.Steer(towards);
            if (distance > GroundDistance + 2 || PlayerStatus.Unit.RemainingCooldown > 0) return;
            await Hands.Wait(0.15f);
            await Hands.Tap(Key.Space);
            Hands.Steer(Vector2.Zero);
            if (!canShoot) await Hands.WaitUntil(() => Boss?.ContainsTag("Attacking") != false, TimeToWatchAShot);
        }
    }

    /// <summary>Finds what attacks have taken from the pools. A search through the whole scene would take milliseconds.</summary>
    static List<T> Pooled<T>() where T : Component
    {
        List<T> found = [];
        var pools = DefaultPoolProvider.GetGOPool()!.GetOrAddPool(Assets.Find<SceneObject>("DangerMark")!)!.PoolObjectParent.Parent!;
        foreach (var pool in pools.Children)
            foreach (var copy in pool.Children)
                if (copy.sceneObject.ActiveSelf && copy.TryGetComponent<T>(out var part)) found.Add(part);
        return found;
    }

    /// <summary>Returns the direction to roll: past the marks on the floor, but not further than necessary.</summary>
    float Dodge(bool isNearBoss) =>
        isNearBoss || Marks.Exists(mark => MathF.Abs(mark.transform.Position.X - PlayerStatus.Position.X) < SafeDistance) ? _side : 0;

    async Task Fly(Vector2 way)
    {
        ChooseSide(way, FlightDistance - 2);
        var goal = PlayerStatus.Position + way + new Vector2(_side * FlightDistance, FlightHeight);
        var shots = Pooled<LinearProjectile>().ConvertAll(shot => shot.GetComponent<Body>()!);
        var marks = Marks;
        Hands.Steer(_directions.MinBy(direction => Cost(direction, goal, shots, marks)));
        await Hands.Wait(ReactionTime);
        if (PlayerStatus.Unit.RemainingCooldown <= 0) await Hands.Tap(Key.Space);
    }

    /// <summary>Returns the cost of flying in a direction for the next half second.</summary>
    static float Cost(Vector2 direction, Vector2 goal, List<Body> shots, List<BoxCollider> marks)
    {
        var cost = Vector2.Distance(PlayerStatus.Position + direction, goal);
        for (var seconds = 0.15f; seconds < 0.7f; seconds += 0.15f)
        {
            var place = PlayerStatus.Position + direction * FlightSpeed * seconds;
            foreach (var shot in shots) cost += Danger(Vector2.Distance(place, shot.Position + shot.Velocity * seconds));
            foreach (var mark in marks) cost += Danger(MathF.Abs(mark.transform.InverseTransformPoint(place.XYZ()).X));
        }
        return cost;

        static float Danger(float distance) => 10 * MathF.Max(0, SafeDistance - distance);
    }

    /// <summary>Changes sides if there is too little room between the boss and the wall.</summary>
    void ChooseSide(Vector2 way, float room)
    {
        if ((PlayerStatus.Position.X + way.X) * _side + room > ArenaHalfWidth) _side = -_side;
    }
}

static class BossPlayCommands
{
    /// <summary>Fights the boss with the keys until its health is down to the given share.</summary>
    [PlayCommand("fight-boss")]
    static IEnumerator Fight(float share = 0)
    {
        var skill = new FightBosses { Player = new() };
        var health = (FightBosses.Boss ?? throw new InvalidOperationException("No boss is awake.")).GetDataSet<NumericAttributeDataSet>();
        Task? turn = null;
        while (health.Current > share * health.CurrentMax)
        {
            if (!PlayerStatus.IsInRun) throw new InvalidOperationException($"The fight is lost, with the boss at {health.Current}.");
            if (turn is { IsCompleted: false }) skill.Player.Hands.Resume();
            else
            {
                turn?.GetAwaiter().GetResult();
                turn = skill.Act();
            }
            yield return null;
        }
        skill.Player.Hands.Steer(Vector2.Zero);
    }

    /// <summary>Sets the boss's health to the given share as soon as there is an active boss.</summary>
    [PlayCommand("boss-health")]
    static bool SetHealth(float share)
    {
        if (FightBosses.Boss?.GetDataSet<NumericAttributeDataSet>() is not { } health) return false;
        health.Current = share * health.CurrentMax;
        return true;
    }

    /// <summary>Waits until the boss uses the ability, and keeps the unit's health up in the meantime.</summary>
    [PlayCommand("boss-attack")]
    static IEnumerator AwaitAttack(string ability)
    {
        foreach (var isWanted in (bool[])[false, true])
            while ((FightBosses.Boss?.ContainsTag(ability + "_Cooldown") ?? false) != isWanted)
            {
                BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<NumericAttributeDataSet>().SetCurrentMaximum();
                yield return null;
            }
    }
}
