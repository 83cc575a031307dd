using Norvane;

namespace Blastrix.Tests;

public class FairRulesTests
{
    static readonly ItemKeyProvider popcorn = new(), balloon = new();

    [Theory]
    [InlineData(0, 40, "Bombs")]
    [InlineData(3, 0, "Bombs")]
    [InlineData(4, 40, "Low")]
    [InlineData(4, 31, "Low")]
    [InlineData(4, 30, "Middle")]
    [InlineData(4, 16, "Middle")]
    [InlineData(4, 15, "High")]
    [InlineData(4, 0, "High")]
    public void The_more_tickets_are_saved_up_the_lower_are_the_prizes(int spins, int tickets, string expected)
    {
        Dictionary<string, SpinEventItemTier> tiers = new() { ["Bombs"] = new(), ["Low"] = new(), ["Middle"] = new(), ["High"] = new() };
        DS_SpinEventGlobal settings = new()
        {
            BombHighPossibilityItems = tiers["Bombs"], LowTierItems = tiers["Low"], MidTierItems = tiers["Middle"],
            HighTierItems = tiers["High"],
        };
        Assert.Same(tiers[expected], SpinEventRules.ChooseTier(settings, spins, tickets));
    }

    [Theory]
    [InlineData(10, 10, 10, 3)]
    [InlineData(30, 30, 30, 10)]
    [InlineData(2, 2, 2, 1)] // never nothing
    [InlineData(9, 18, 0, 3)] // also if their counts differ
    public void Three_of_a_kind_share_one_prize(int first, int second, int third, int each)
    {
        var row = Row((popcorn, first), (popcorn, second), (popcorn, third));
        SpinEventRules.SplitRows(row);
        Assert.All(row.Values, reel => Assert.Equal(each, reel[0].GivenItem!.Count));
    }

    [Fact]
    public void Rows_without_three_of_a_kind_stay_as_they_are()
    {
        var row = Row((popcorn, 10), (balloon, 10), (popcorn, 10));
        SpinEventRules.SplitRows(row);
        Assert.All(row.Values, reel => Assert.Equal(10, reel[0].GivenItem!.Count));
    }

    [Fact]
    public void With_a_single_kind_of_prize_every_spin_wins()
    {
        var frame = new[] { new ItemKeyProvider?[1], new ItemKeyProvider?[1], new ItemKeyProvider?[1] };
        SpinEventRules.FillMiddleRow(frame, 0, new() { [popcorn] = 1 }, emptyChance: 1, new(1));
        Assert.All(frame, column => Assert.Same(popcorn, column[0]));
    }

    static Dictionary<int, List<FrameGridInfo>> Row(params (ItemKeyProvider Prize, int Count)[] cells) =>
        cells.Select((cell, x) => (cell, x)).ToDictionary(entry => entry.x,
            entry => new List<FrameGridInfo> { new()
            {
                ItemGiverKeyProvider = entry.cell.Prize, GivenItem = new(entry.cell.Prize, entry.cell.Count)
            } });
}
