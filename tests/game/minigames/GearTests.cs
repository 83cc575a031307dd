/*
 * Checks the gear puzzle on two levels. The grid tests shuffle bare boards under fixed seeds and
 * have a solver confirm each one, while the cave tests dig to the puzzle in the running game and
 * move its blocks by keys or direct calls. The cave tests depend on timing: DigFree ends as soon
 * as the puzzle exists, when the gears are still being shown and blocks refuse to move.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class GearGridTests
{
    [Theory]
    [InlineData(0, 7, 1)]
    [InlineData(55, 7, 1)]
    [InlineData(55, 9, 3)]
    [InlineData(0, 7, 7)]
    [InlineData(100, 7, 7)] // almost a solved board
    public void Every_shuffled_puzzle_can_be_solved_and_is_not_solved_yet(int moves, int gears, int connected)
    {
        var right = 0;
        for (var seed = 0; seed < 40; seed++)
        {
            // Seeded before the grid is built and shuffled, so that a failing board comes back on
            // the next run.
            Chance.Generator = new(seed);
            var puzzle = new GearGrid(4, new(0, 0), new(3, 3), gears);
            puzzle.ShuffleAndValidate(moves, connected);
            Assert.False(puzzle.IsSolved);
            Assert.NotNull(GearSolver.Solve(4, (x, y) => puzzle[x, y]));
            if (puzzle.CountConnectedGearsFromSource() == connected) right++;
        }
        // With one connected gear, all 40 boards must match exactly. For higher counts 20 are
        // enough, as a shuffle may miss the requested number.
        Assert.True(right >= (connected == 1 ? 40 : 20), $"Only {right} of 40 puzzles start with {connected} gears.");
    }
}

public class GearCaveTests : PlaceVisit
{
    const string DigFree = "put -15 -465.5 2.2\npush OpenCave\nuntil GearPuzzleBlock(Clone)\n";

    static int Opened => GlobalDataSets.GetDataSet<DS_HiddenRewardCavesGlobalPersistent>().CollectedHiddenCaves.Count;
    static GearMatchController Puzzle => Objects.FindFirst<GearMatchController>()!;

    [Fact]
    public void The_cave_opens_once_its_gears_are_connected_but_not_for_a_puzzle_that_was_left()
    {
        Visit(DigFree + "wait 2\npush GearPanel/Close\nwait 1");
        Assert.Equal(0, Opened);

        Play("push OpenCave\nuntil GearPuzzleBlock(Clone)\ntimeout 60\nsolve-gears\npush PowerUp\nwait 1");
        Assert.Equal(1, Opened);
    }

    [Theory]
    [InlineData("Right", "A", -1, 0), InlineData("Up", "S", 0, -1)]
    public void Keys_slide_the_blocks_beside_the_gap(string forth, string back, int x, int y)
    {
        Visit(DigFree + "wait 0.2");
        Puzzle.Tutorial!.ForceComplete(); // while the gears are still being shown
        Assert.All(Objects.FindAll<ExternalGear>(), gear => Assert.Equal(Vector3.One, gear.transform.LocalScale));
        var gap = Objects.FindAll<Block>().Find(block => block.isEmpty)!;
        // From the edge, only one of the two directions is possible at first.
        Play($"tap {forth}\nwait 0.3\ntap {forth}\nwait 0.3");
        var place = (gap.x, gap.y);
        Play($"tap {back}\nwait 0.3");
        // The blocks slide by (x, y), so the gap goes the opposite way: A has x = -1 and takes a
        // gap in column 1 to 1 - (-1) = 2.
        Assert.Equal((place.x - x, place.y - y), (gap.x, gap.y));
    }

    [Fact]
    public void The_first_move_is_the_one_that_is_shown_and_only_neighbours_of_the_gap_move()
    {
        Visit(DigFree + "wait 0.3");
        var blocks = Objects.FindAll<Block>();
        var gap = blocks.Find(block => block.isEmpty)!;
        // Tries the blocks in turn and returns those that moved. The list is built at once, so the
        // moves happen within this call. A move shifts the gap, so later blocks may become its
        // neighbours and move too.
        List<Block> MoveAll() => [.. blocks.Where(block =>
        {
            var (x, y) = (block.x, block.y);
            if (!block.isEmpty) Puzzle.TryMoveBlock(block);
            return !block.isEmpty && (x, y) != (block.x, block.y);
        })];
        Assert.Empty(MoveAll()); // the gears are still being shown
        Play("wait 1.5");
        Assert.True(MoveAll().Count >= 1);
        Assert.True(Puzzle.Tutorial!.IsComplete);

        Play("wait 0.5");
        foreach (var block in blocks.Where(block => !block.isEmpty && !GearGrid.IsAdjacent(block.x, block.y, gap.x, gap.y)).ToArray())
        {
            var place = (block.x, block.y);
            Puzzle.TryMoveBlock(block);
            Assert.Equal(place, (block.x, block.y));
        }
    }
}
