using System.Numerics;
using Engine;
using Norvane;

namespace Blastrix.Tests;

public class MazeTests : PlaceTestBase
{
    const string Gallery = "put 10 -297 0", Outside = "put 0 -289 0", AtCoinTomb = "put 20.5 -309.2 0";

    static Actor_Maze MazeActor => Objects.FindAll<Actor_Maze>().Single();
    static DS_Maze Maze => MazeActor.GetDataSet<DS_Maze>();
    static DS_MazePersistent Progress => MazeActor.GetDataSet<DS_MazePersistent>();
    static int Completions => GlobalDataSets.GetDataSet<DS_MazeStatPersistent>().CompletedMazesCount;
    static IActor CoinTomb => Maze.MazeRewardTypes["MazeTomb"][0];
    static bool AreSignsShown => MazeActor.transform.Find("Signs")!.sceneObject.IsActive;

    static float HealthOf(IActor actor) => actor.GetDataSet<NumericAttributeDataSet>().Current;

    [Fact]
    public void Rewards_and_rocks_run_only_around_a_unit_inside_and_the_key_comes_once()
    {
        Begin(Outside);
        Assert.Equal(["MazeTomb_0", "MazeTomb_1", "MazeTomb_2", "MazeBombStack_0", "MazeBombStack_1"],
            Maze.MazeRewards.Select(reward => reward.ActorID));
        Assert.DoesNotContain(Maze.MazeRewards, reward => reward.IsRunning);
        Assert.Equal(-1, Progress.MazeFirstTimeEnteredAttempt);

        Play("put 8 -301.8 0\nwait 3");
        var firstEntry = Progress.MazeFirstTimeEnterPlayTime;
        Assert.True(firstEntry > 0);
        Assert.All(Maze.MazeRewards, reward => Assert.True(reward.IsRunning));
        Assert.All(Maze.MineralRockSpawners, area => Assert.Contains(area.transform.ChildCount, (int[])[0, 1, 2, 3, 4]));
        Assert.Contains(Maze.MineralRockSpawners, area => area.transform.ChildCount > 0);

        Play(Outside);
        Assert.Empty(MazeActor.transform.Find("Rocks")!.GetComponentsInChildren<GOPoolMember>());
        Play("own SkeletonKey 0\nput 8 -301.8 0\nwait 3");
        Assert.Equal(firstEntry, Progress.MazeFirstTimeEnterPlayTime);
        Assert.Equal(0, CountOf("SkeletonKey"));
        Assert.Equal(1, GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>().TotalEarnedCurrency[Item("SkeletonKey").MinimizedKey]);
    }

    [Fact]
    public void A_unit_that_falls_down_its_own_shaft_lands_on_the_door()
    {
        const float Top = -258;
        Begin("");
        for (var y = Top; y > -296; y -= 1.6f) Play(FormattableString.Invariant($"put 0 {y} 1.3"));
        EndRunAndGoOutAgain("quit");
        Play(FormattableString.Invariant($"put 0 {Top}"));
        Play("down S");
        game.Frames(120, 1 / 15f); // a slow computer
        Assert.InRange(Position.Y, -299, -297);
    }

    [Fact]
    public void Walls_cover_every_tile_once_and_a_hidden_one_appears_when_touched_or_blasted_and_can_be_climbed()
    {
        Begin("put 18.4 -309.2 0");
        var walls = Maze.MazeWalls.Cast<MazeWall>().ToList();
        var tiles = from x in Enumerable.Range(0, Maze.Tilemap.Size.X)
                    from y in Enumerable.Range(0, Maze.Tilemap.Size.Y)
                    select new Vector3Int(x, y, 0);
        Assert.Equal(tiles.Where(Maze.Tilemap.HasTile),
            walls.Where(wall => wall.IsVisible).SelectMany(wall => wall.OccupiedCells).OrderBy(cell => (cell.X, cell.Y)));

        var hidden = walls.Where(wall => !wall.IsVisible).MaxBy(wall => wall.MinX)!;
        Assert.DoesNotContain(hidden, DS_MiniMapGlobal.GlobalSingle.MiniMapActorContent.Keys);
        Play("down D\nwait 1");
        Assert.Contains(hidden, DS_MiniMapGlobal.GlobalSingle.MiniMapActorContent.Keys);
        var floor = Position.Y;
        Play("down W\nwait 1\nup W\nup D");
        Assert.True(Position.Y > floor + 1, $"It hangs at {Position}.");

        var blasted = walls.Where(wall => !wall.IsVisible).MaxBy(wall => wall.MinX)!;
        EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest",
            new(blasted.transform.Position - new Vector3(1, 0, 0), 1.5f, 0, Color.White, 0, null, 0, requestingActor: Unit));
        Play("wait 0.5");
        Assert.True(blasted.IsVisible);

        Play("unlock SonarAbility\npush Great\nwait 1\ntap Q\nwait 0.5\ntap Digit4\nwait 1");
        Assert.Contains(walls, wall => wall.GetDataSet<DS_RadarDetectable>().IsDetected);
    }

    [Fact]
    public void A_tomb_is_whole_again_until_its_prize_is_taken_and_pays_once()
    {
        Begin(AtCoinTomb);
        Hit(CoinTomb, 30);
        Play($"wait 0.3\n{Outside}\n{AtCoinTomb}");
        Assert.Equal(30, HealthOf(CoinTomb));

        var coins = CountOf("Coin");
        Hit(CoinTomb, 30);
        Play("put 21.6 -309.3 0\nuntil InGameObtainedPanel/Great");
        Kill();
        Start();
        Play($"map FirstMap\n{AtCoinTomb}");
        Assert.Equal(0, HealthOf(CoinTomb));
        Assert.Equal(coins + 2000, CountOf("Coin"));
    }

    [Fact]
    public void A_bomb_stack_counts_hits_and_regrows_after_a_pause()
    {
        Begin(Gallery);
        var (stack, bombs) = (Maze.MazeRewardTypes["MazeBombStack"][0], PlayerStatus.DefaultBombsLeft);
        Assert.Equal([10, 6, 6], ((int[])[10, 29, 40]).Select(held => Actor_MazeBombStack.RefillAmount(30, held)));
        Hit(stack, 500);
        Assert.True(PlayerStatus.DefaultBombsLeft > bombs);
        Play($"{Outside}\n{Gallery}");
        Assert.Equal(2, HealthOf(stack));
        Play($"{Outside}\ntimeout 60\nwait 42\n{Gallery}");
        Assert.Equal(3, HealthOf(stack));
    }

    [Fact]
    public void With_too_little_Power_a_blast_still_opens_the_way_out()
    {
        Begin("put 0.4 -334.4 0\nwait 1\ntap Space\nwait 1");
        Assert.Equal(0, HealthOf(Maze.MazeBottomDoorActor));
    }

    [Fact]
    public void The_scripted_player_gets_through_and_the_maze_is_completed_once()
    {
        Begin("complete RescueRobot\ncomplete FindSonar\nput -6 -297 0");
        Assert.False(AreSignsShown);
        var player = new ScriptedPlayer();
        Assert.True(game.Until(() => { player.Tick(); return Position.Y < -336.5f; }, 120), $"It is still at {Position}.");
        Assert.Equal(1, Completions);
        Assert.True(AreSignsShown);

        Kill();
        Start();
        Play($"map FirstMap\n{Gallery}");
        Assert.True(AreSignsShown);
        Hit(Maze.MazeBottomDoorActor, 30);
        Assert.Equal(1, Completions);
    }
}
