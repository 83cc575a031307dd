/*
 * Checks how a 3 by 3 spin frame is filled from weighted prizes. Draw packs the weights and flags
 * into the arguments, lets State_GenerateSpinFrames write into their FilledFrame and returns them,
 * and Count tells how many cells hold an item, with null standing for an empty cell.
 */
using Engine;

namespace Norvane.Tests;

public class FrameRuleTests
{
    static readonly ItemKeyProvider a = new() { name = "A" }, b = new() { name = "B" }, c = new() { name = "C" };

    static GenerateSpinFrameArgs Draw(Dictionary<ItemKeyProvider, int> weights, bool fills = true, bool sinks = false)
    {
        GenerateSpinFrameArgs frame = new()
        {
            SpinItemFrequencyMap = weights,
            FillFrameCompletely = fills,
            FillBottom = sinks,
            FilledFrame = GenerateSpinFrameArgs.NewFrame(3, 3),
            Width = 3,
            Height = 3,
        };
        new State_GenerateSpinFrames().OnGenerateFrame(default, frame);
        return frame;
    }

    static int Count(GenerateSpinFrameArgs frame, ItemKeyProvider? item) =>
        frame.FilledFrame.Sum(column => column.Count(cell => cell == item));

    /// <summary>
    /// Weights act as a number of pieces: 4 + 3 + 2 fill the nine cells exactly, and of 12 pieces
    /// nine fit. Three pieces leave six cells empty unless the frame must be filled. Weights of
    /// zero or less add no piece, so even a frame to be filled stays empty.
    /// </summary>
    [Fact]
    public void A_frame_holds_what_is_in_the_bag()
    {
        var exact = Draw(new() { [a] = 4, [b] = 3, [c] = 2 });
        Assert.Equal((4, 3, 2), (Count(exact, a), Count(exact, b), Count(exact, c)));
        Assert.Equal(9, Count(Draw(new() { [a] = 12 }), a));
        Assert.Equal(0, Count(Draw(new() { [a] = 2, [b] = 1 }), null));
        Assert.Equal(6, Count(Draw(new() { [a] = 2, [b] = 1 }, fills: false), null));
        Assert.Equal(9, Count(Draw(new() { [a] = 0, [b] = -1 }), null));
    }

    [Fact]
    public void Prizes_sink_to_the_bottom_of_the_last_frame()
    {
        // Row 0 is the bottom, so no prize may lie directly above an empty cell. The draw is
        // random, hence the 50 tries.
        for (var i = 0; i < 50; i++)
            foreach (var column in Draw(new() { [a] = 3, [b] = 1 }, fills: false, sinks: true).FilledFrame)
                Assert.DoesNotContain(Enumerable.Range(1, 2), row => column[row] is not null && column[row - 1] is null);
    }

    [Fact]
    public void Over_many_spins_each_prize_comes_as_often_as_its_weight_says()
    {
        // A fixed seed makes the counts repeatable.
        Chance.Generator = new(5);
        // The counters start at zero because the increment reads its key first and would throw if
        // it were missing.
        Dictionary<ItemKeyProvider, int> weights = new() { [a] = 24, [b] = 14, [c] = 2 }, won = new() { [a] = 0, [b] = 0, [c] = 0 };
        const int Spins = 100_000;
        for (var i = 0; i < Spins; i++)
            foreach (var column in Draw(weights).FilledFrame) won[column[1]!]++;
        // The weights add up to 40, so the shares are 0.6, 0.35 and 0.05. One cell per column is
        // counted, three per spin.
        foreach (var (item, weight) in weights) Assert.Equal(weight / 40f, won[item] / (3f * Spins), 0.005f);
    }
}
