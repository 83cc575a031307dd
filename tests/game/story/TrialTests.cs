using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>
/// Interrupts the chambers, the bosses, the maze and the medallions at each of their stages. The fights are won with commands here; the
/// tests of each place win them with keys.
/// </summary>
public class TrialTests : PlaceTestBase
{
    /// <summary>
    /// <c>Act</c> does the next thing that the place requires. Each of <c>Visits</c> is a new game, in which the run is ended at each of
    /// the listed stages in turn.
    /// </summary>
    record Trial(string Before, string Arrive, Action Act, Func<bool> IsDone, Func<int> Pay, params string[] Visits);

    static readonly Dictionary<string, Trial> trials = new()
    {
        ["Skeletons"] = Chamber("FirstMap", -204, "SkeletonPurse", "Talk Carry Wave Chief Purse", "Paid", "Victory", "Ring", "Platform"),
        ["Launcher"] = Chamber("FirstMap", -582, "LauncherPurse", "Talk Carry Wave Chief Purse", "Paid", "Victory", "Ring", "Platform"),
        ["Crabs"] = Chamber("Beach", -624, "CrabPurse", "Talk Carry Wave Chief Purse", "Paid", "Victory", "Ring", "Platform"),
        ["HookGate"] = Chamber("Dozidirer", -298.8f, null, "Talk Carry Latch Wave SecondLatch", "Victory", "Ring"),
        ["Hook"] = new("story 2", "map Dozidirer 0 -202", TakeHook, () => Position.Y < -206 && IsUnlocked("HookAbility"), () => 0,
            "Talk Held", "Hook", "Prize"),
        ["Golem"] = new("story 2", "map Dozidirer -9 -364", BeatGolem, () => Position.Y < -370, () => FountainOf("GolemChamber"),
            "Arena Boss Dying", "Coins Reward", "Prize"),
        ["FirstFall"] = new("story 3", "map FirstMap 0 -712", () => { },
            () => Position.Y < -785 && Missions.IsMissionSectionUnlocked(Item("RazivodStory")), () => 0, "Fall Plunge Landed Talk"),
        ["Razivod"] = new("story 4\ncomplete FindWings", "map FirstMap 0 -712", BeatRazivod,
            () => Position.Y < -792 && IsUnlocked("NuclearBomb"),
            () => FountainOf("RazivodChamber"), "Fall Landed Talk Entrance Boss Dying", "LastWords", "Coins", "Nuke"),
        ["Medallions"] = new("story 4", "map Dozidirer 6 -629.4", OpenMedallionGate, () => Position.Y < -632, () => 0,
            "Talk Medallion Ready", "Plugging", "Held", "GateOpen"),
        ["Maze"] = new("", "map FirstMap 0 -297.8", CrossMaze, () => Position.Y < -335.3f, () => PrizeOf("CoinTomb"),
            "Entry Maze Tomb Prize Exit"),
    };

    static readonly Dictionary<string, Func<bool>> moments = new()
    {
        ["Talk"] = () => IsTalking,
        ["Held"] = () => Movement.IsMovementFrozen,
        ["Prize"] = () => OnScreen.Find("Great").Any(),
        ["Carry"] = () => Objects.FindAll<ACM_AttackLayerGate>().Exists(gate => gate.IsCarrying),
        ["Wave"] = () => Enemies.Count > 0,
        ["Chief"] = () => Enemies.Exists(enemy => enemy.name.Contains("Chief") || enemy.name.Contains("King")),
        ["Purse"] = () => Lying("Purse") is not null,
        ["Paid"] = () => Objects.FindAll<Actor_CollectableItem>().Exists(item => item.name.Contains("Purse") && item.IsCollected),
        ["Latch"] = () => Latch is not null,
        ["SecondLatch"] = () => Latch?.transform.Position.X > 0,
        ["Victory"] = () => Ring is not null && IsTalking,
        ["Ring"] = () => Ring is not null && Unit.MovementTransform.LocalScale.X < 0.5f,
        ["Platform"] = () => OnScreen.Find("EstablishButton").Any() && Ring is { } ring && Position.Y < ring.transform.Position.Y - 9
            && !Movement.IsMovementFrozen,
        ["Hook"] = () => IsUnlocked("HookAbility"),
        ["Arena"] = () => PlayerStatus.Unit.SelectedBombKey == Item("BossGun"),
        ["Boss"] = () => Boss is not null,
        ["Dying"] = () =>
            Objects.FindAll<Actor>().Exists(actor => actor.name is "Golem(Clone)" or "Razivod(Clone)" && HealthOf(actor) <= 0),
        ["Coins"] = () => Objects.FindAll<ItemBlast_Fountain>().Exists(fountain => fountain.IsBlasting),
        ["Reward"] = () => Lying("Reward") is not null,
        ["Fall"] = () => DS_StoryFlowGlobal.GlobalSingle is { IsFallingToRazivodCave: true, RazivodFallPercentage: > 0.2f },
        ["Plunge"] = () => Position.Y < -750,
        ["Landed"] = () => Position.Y < -785,
        ["Entrance"] = () => Objects.FindAll<TimelineFootstepActions>().Count > 0,
        ["LastWords"] = () => IsTalking && IsCompleted("DefeatRazivod"),
        ["Nuke"] = () => IsUnlocked("NuclearBomb"),
        ["Medallion"] = () => OnScreen.Find("\"MEDALLION FOUND\"").Any(),
        ["Ready"] = () => MedallionGate.IsGateReadyToOpen(),
        ["Plugging"] = () => MedallionGate.IsInScene,
        ["GateOpen"] = () => MedallionGate.IsGateOpened(),
        ["Entry"] = () => true,
        ["Maze"] = () => Maze.ActorInsideMaze is not null && Position.Y < -305,
        ["Tomb"] = () => Maze.MazeRewards[0].IsRunning && HealthOf(Maze.MazeRewards[0]) <= 0,
        ["Exit"] = () => GlobalDataSets.GetDataSet<DS_MazeStatPersistent>().CompletedMazesCount == 1,
    };

    /// <summary>The number of coins in the golem's box is random.</summary>
    int coinsInBox;

    public static IEnumerable<object[]> Interruptions => IsSweep
        ? from trial in trials
          from visit in trial.Value.Visits
          from way in WaysOut
          select new object[] { trial.Key, visit, way }
        : [["Skeletons", "Purse Paid", "home"], ["Crabs", "Ring", "kill"], ["Golem", "Coins", "kill"], ["Razivod", "LastWords", "wreck"],
            ["Maze", "Tomb Prize", "prestige"]];

    static List<Actor> Enemies => Objects.FindAll<Actor>()
        .FindAll(actor => actor.IsRunning && actor.name.StartsWith("Wave") && actor.name != "Waves" && HealthOf(actor) > 0);
    static State_FinishOnTouch? Latch => Objects.FindAll<State_FinishOnTouch>().Find(latch => latch.IsRunning);
    static BlastrixTeleporter? Ring => Objects.FindAll<BlastrixTeleporter>().Find(ring => ring.name == "Ring" && ring.IsActiveAndEnabled);
    static Actor_MedallionGate MedallionGate => Objects.FindAll<Actor_MedallionGate>().Single();
    static DS_Maze Maze => Objects.FindAll<Actor_Maze>().Single().GetDataSet<DS_Maze>();

    [Theory, MemberData(nameof(Interruptions))]
    public void A_trial_that_is_cut_short_frees_the_unit_can_be_finished_and_pays_once(string name, string visit, string way)
    {
        var trial = trials[name];
        Begin(trial.Before);
        var coins = PlayerStatus.Coins;
        foreach (var moment in visit.Split(' '))
        {
            PlayUntil(trial, moment, moments[moment]);
            EndRunAndGoOutAgain(way);
            AssertAllIsGivenBack();
            Assert.Empty(Enemies);
        }

        // The second time, nothing blocks the way and there is no reward.
        for (var round = 0; round < 2; round++)
        {
            PlayUntil(trial, "the end", trial.IsDone);
            EndRunAndGoOutAgain("home");
            Assert.Equal(trial.Pay(), PlayerStatus.Coins - coins - coinsInBox);
        }
    }

    void PlayUntil(Trial trial, string moment, Func<bool> hasCome)
    {
        Play(trial.Arrive);
        for (var frame = 1; !hasCome(); frame++)
        {
            Assert.True(frame < 90 * 60 && PlayerStatus.IsInRun, $"{moment} never comes. The unit is at {Position}.");
            Heal(Unit);
            if (frame % 20 == 0) Click("NextLine", "Great", "Continue", "Okay", "EnterChamber", "Confirm");
            if (frame % 20 == 10 && !IsTalking) trial.Act();
            game.Frames();
            if (frame % 20 == 0) LookIntoBox();
        }
        LookIntoBox();
    }

    void LookIntoBox()
    {
        if (Objects.FindAll<Actor_CollectableItem>().Find(item => item is { name: "Reward", IsCollected: true }) is { } box)
            coinsInBox = box.GivenItems.Where(pack => pack.ItemKey == Item("Coin")).Sum(pack => pack.Count);
    }

    static Trial Chamber(string map, float floor, string? purse, params string[] visits) =>
        new("story 3", $"map {map} 1.5 {floor + 8.2f}", () => BeatChamber(floor), () => Position.Y < floor - 2,
            () => purse is null ? 0 : PrizeOf(purse), visits);

    static void BeatChamber(float floor)
    {
        foreach (var enemy in Enemies) Hit(enemy, 10000);
        if (Movement.IsMovementFrozen || Position.Y < floor - 1) return;
        if (Lying("Purse") is { } purse) purse.transform.Position = Position.XYZ(); // it may be on the hatch
        else if (((Component?)Latch ?? Ring) is { } goal) MoveTo(goal.transform.Position.XY());
        else if (OnScreen.Find("Cleared").Any()) MoveTo(new(4, floor + 0.5f));
    }

    static void TakeHook()
    {
        if (!Movement.IsMovementFrozen && Position.Y > -204) MoveTo(new(IsUnlocked("HookAbility") ? 4 : -3.6f, -203.7f));
        if (Movement.ActiveModule != Movement.DefaultModule) Unit.GetDataSet<IAbilityUserService>().DeactivateAllAbilities();
    }

    static void BeatGolem()
    {
        if (Boss is { } boss) Hit(boss, 10000);
        else if (Lying("Reward") is not null) MoveTo(new(0, -365.7f));
        else if (Position.X < -5) MoveTo(new(-1.6f, -365.7f));
    }

    static void BeatRazivod()
    {
        if (Boss is { } boss && !moments["Entrance"]()) Hit(boss, 10000);
        if (!IsCompleted("DefeatRazivod") || Position.Y is > -770 or < -786) return;
        Unit.GetDataSet<IAbilityUserService>().DeactivateAllAbilities();
        MoveTo(new(0, -785.7f));
    }

    static void OpenMedallionGate()
    {
        var gate = MedallionGate;
        if (gate.RequiredMedallions.FirstOrDefault(key => !gate.IsMedallionCollected(key)) is { } missing)
        {
            if (OnScreen.Find("GoHome").Any()) Hit(gate.GetTerrainSpawnedMedallion(missing)!, 10);
        }
        else if (Position.X > 4) MoveTo(new(2, -629.5f));
    }

    static void CrossMaze()
    {
        var tomb = Maze.MazeRewards[0];
        if (Position.Y > -305) MoveTo(new(20.5f, -309.2f));
        else if (Position.Y < -312) Hit(Maze.MazeBottomDoorActor, 30);
        else if (tomb.IsRunning && HealthOf(tomb) > 0) Hit(tomb, 30);
        else if (PlayerStatus.Coins < PrizeOf("CoinTomb")) MoveTo(new(21.6f, -309.3f));
        else if (tomb.IsRunning) MoveTo(new(0, -334.3f));
    }

    static float HealthOf(IActor actor) => actor.GetDataSet<NumericAttributeDataSet>().Current;

    static Actor_CollectableItem? Lying(string name) =>
        Objects.FindAll<Actor_CollectableItem>().Find(item => item.name.Contains(name) && item.IsRunning && !item.IsCollected);

    static int PrizeOf(string blueprint) =>
        Assets.Find<SceneObject>(blueprint)!.GetComponentInChildren<Actor_CollectableItem>(true)!.GivenCountPack.Count;
    static int FountainOf(string chamber) =>
        Assets.Find<SceneObject>(chamber)!.GetComponentInChildren<ItemBlast_Fountain>(true)!.Setups[0].GivenItem.Count;
}
