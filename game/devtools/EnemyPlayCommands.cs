namespace Blastrix;

static class EnemyPlayCommands
{
    /// <summary>Spawns a pooled enemy at an offset from the unit.</summary>
    [PlayCommand("enemy")]
    static void Place(SceneObject blueprint, float x, float y = 0.2f) => Spawn(blueprint, PlayerStatus.Position + new Vector2(x, y));

    internal static IActor Spawn(SceneObject blueprint, Vector2 position)
    {
        var enemy = DefaultPoolProvider.GetGOPool()!.Retrieve(blueprint, position.XYZ(), Quaternion.Identity)!.GetComponent<IActor>()!;
        enemy.InitializeIfNot();
        enemy.BeginIfNot();
        return enemy;
    }

    /// <summary>Skips the robot's introduction of the first turret.</summary>
    [PlayCommand("met-turret")]
    static void MeetTurret() =>
        GlobalDataSets.GetDataSet<DS_TutorialPersistent>().DynamicTutorialsShown.Add(ACM_TurretFirstEncounterTutorial.TutorialName);

    [PlayCommand("repair")]
    static void Repair() => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<NumericAttributeDataSet>().SetCurrentMaximum();

    /// <summary>Waits until the nearest enemy begins an attack.</summary>
    [PlayCommand("wind-up")]
    static IEnumerator AwaitWindUp()
    {
        while (IsAttacking()) yield return null;
        while (!IsAttacking()) yield return null;

        static bool IsAttacking() => FightEnemies.Enemies.FirstOrDefault()?.ContainsTag("Attacking") ?? false;
    }

    /// <summary>
    /// Fights the nearest enemy with the keys, until a blast has killed one of its kind; with "hit", until the first damage.
    /// </summary>
    [PlayCommand("fight")]
    static IEnumerator Fight(string until = "death")
    {
        var skill = new FightEnemies { Player = new() };
        var enemy = FightEnemies.Enemies.FirstOrDefault() ?? throw new InvalidOperationException("There is no enemy to fight.");
        var health = enemy.GetDataSet<NumericAttributeDataSet>();
        var before = health.Current;
        var pack = FightEnemies.Enemies.Where(other => other.name == enemy.name).ToList();
        Task? strike = null;
        while (pack.TrueForAll(FightEnemies.Enemies.Contains) && (until != "hit" || health.Current >= before))
        {
            if (!PlayerStatus.IsInRun) throw new InvalidOperationException($"The fight against {enemy.name} is lost.");
            if (strike is not { IsCompleted: false })
            {
                strike?.GetAwaiter().GetResult();
                strike = skill.Strike(FightEnemies.Enemies.First()); // another one may have come closer
            }
            else skill.Player.Hands.Resume();
            yield return null;
        }
        skill.Player.Hands.Steer(Vector2.Zero);
    }

    /// <summary>Adds to the play time that treasure bugs depend on.</summary>
    [PlayCommand("played")]
    static void AddPlayTime(float seconds) =>
        GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration += seconds;

    /// <summary>
    /// Digs towards the treasure bug with the keys, until its warning ("warn"), its first run ("run"), or its death ("catch").
    /// </summary>
    [PlayCommand("chase")]
    static IEnumerator Chase(string until = "run")
    {
        var skill = new CatchTreasureBug { Player = new() };
        while (!skill.IsDue) yield return null;
        var actor = ActorUtility.GetGlobalList("TreasureBugs")!.First();
        var (bug, warning) =
            (actor.GetDataSet<DS_BrixAI_TreasureBug>(), actor.sceneObject.GetComponentInChildren<State_TreasureBug_Warn>()!);
        Task? step = null;
        while (skill.IsDue && until switch { "warn" => !warning.IsRunning, "run" => bug.MovementSpline is null, _ => true })
        {
            if (step is not { IsCompleted: false })
            {
                step?.GetAwaiter().GetResult();
                step = skill.Act();
            }
            else skill.Player.Hands.Resume();
            yield return null;
        }
        skill.Player.Hands.Steer(Vector2.Zero);
    }
}
