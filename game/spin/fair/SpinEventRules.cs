/*
 * Decides what the reels of the fair show and how much a win pays. State_SpinEventSetTier picks a
 * tier on entering and whenever the spin becomes ready. State_ApplySpinEventTierItems listens for
 * a change of tier and refills the weight map that it keeps in DS_Spin. Each generated frame gets
 * its middle row from those weights, and SplitRows later divides the winning rows of the filled
 * spin data. The rules are static and keep no state, while the two states hold the subscriptions.
 */
namespace Blastrix;

/// <summary>What the reels of the fair show in their middle row, which wins if it shows three of a kind.</summary>
public static class SpinEventRules
{
    /// <summary>Returns the prizes for the next spin: the more tickets the player has saved up, the lower they are.</summary>
    public static SpinEventItemTier ChooseTier(DS_SpinEventGlobal settings, int spins, int tickets) =>
        spins <= settings.InitialFreeSpinCount ? settings.BombHighPossibilityItems
        : tickets > settings.LowTierTicketCount ? settings.LowTierItems
        : tickets > settings.MidTierTicketCount ? settings.MidTierItems
        : settings.HighTierItems;

    /// <summary>Fills the weights of all prizes. A prize that cannot come has a weight of 0, but can be part of a near miss.</summary>
    public static void FillWeights(Dictionary<ItemKeyProvider, int> weights, DS_SpinEventGlobal settings, SpinEventItemTier tier)
    {
        // The same dictionary is refilled for each tier, so the entries of the last one must go
        // first. The eight fixed prizes are then written even at 0, which keeps their keys
        // available to FillNearMiss.
        weights.Clear();
        weights[settings.CoinGiverItemKey_Small] = tier.CoinProbability_Small;
        weights[settings.CoinGiverItemKey_Medium] = tier.CoinProbability_Medium;
        weights[settings.CoinGiverItemKey_Large] = tier.CoinProbability_Large;
        weights[settings.RVTicketGiverItemKey] = tier.RVTicketProbability;
        weights[settings.EnergyCellGiverItemKey] = tier.EnergyCellProbability;
        weights[settings.DefaultBombGiverItemKey] = tier.DefaultBombProbability;
        weights[settings.UpgradeGearGiverItemKey] = tier.UpgradeGearProbability;
        weights[settings.ChestGiverItemKey] = tier.ChestProbability;
        // Below 1 the group is not added at all, so unlike the fixed prizes above it contributes
        // no keys for a near miss.
        if (tier.BombProbability >= 1)
            Share(weights, settings.BombGivenItems.GetGivenItemInfos(tier.ValueMultiplier), tier.BombProbability);
        if (tier.PowerUpProbability >= 1)
            Share(weights, settings.PowerUpGivenItems.GetGivenItemInfos(tier.ValueMultiplier), tier.PowerUpProbability);
    }

    /// <summary>
    /// Splits one probability among the givers by frequency. A probability of 20 over frequencies
    /// 10 and 20 gives a multiplier of about 0.667 and weights of 7 and 13. Each weight is rounded
    /// alone, so the sum can drift: 10 over three equal givers gives 3 each, 9 in all.
    /// </summary>
    internal static void Share(Dictionary<ItemKeyProvider, int> weights, List<GivenItemInfo> givers, int probability)
    {
        var total = givers.Sum(giver => giver.Frequency);
        // Returns before the division below, leaving the map as it was.
        if (total == 0)
        {
            Log.Info("Total frequency of given items is zero. Cannot add to frequency map.");
            return;
        }
        var multiplier = (float)probability / total;
        Log.Info($"Adding given items to frequency map with total frequency: {total}, probability: {probability}, "
            + $"probability multiplier: {multiplier}");
        // A weight that rounds to 0 is not written, so that giver gets no key from here.
        foreach (var giver in givers)
            if ((giver.Frequency * multiplier).RoundToInt() is > 0 and var weight) weights[giver.ItemGiver!] = weight;
    }

    /// <summary>Replaces the middle row of a frame: with three of a kind, or with a near miss.</summary>
    public static void FillMiddleRow(ItemKeyProvider?[][] frame, int row, Dictionary<ItemKeyProvider, int> weights, float emptyChance,
        Random dice)
    {
        // A near miss needs two different prizes. With a single key there is no other to mix in,
        // and the row would come out as three of a kind.
        if (dice.NextSingle() < emptyChance && weights.Count > 1) FillNearMiss(frame, row, [.. weights.Keys], dice);
        else
        {
            // One draw serves all columns, which is what makes the row a win. If the weights add
            // up to 0 the draw is null and the row is emptied.
            var prize = Draw(weights, dice);
            foreach (var column in frame) column[row] = prize;
        }
    }

    static ItemKeyProvider? Draw(Dictionary<ItemKeyProvider, int> weights, Random dice)
    {
        var total = weights.Values.Sum();
        if (total == 0) return null;
        // Walks through the weights until the draw falls below zero. With weights 5, 0 and 3 the
        // draw is 0 to 7: a 4 stops at the first prize, a 5 goes 0, 0, -3 and stops at the third.
        // Because the test is strictly below zero, a weight of 0 is never picked.
        var draw = dice.Next(total);
        foreach (var (prize, weight) in weights)
            if ((draw -= weight) < 0) return prize;
        return null;
    }

    static void FillNearMiss(ItemKeyProvider?[][] frame, int row, List<ItemKeyProvider> prizes, Random dice)
    {
        // The pattern chooses the kind of near miss: from 0.4 up the row mixes neighbours in the
        // list, and below that one odd prize stands among equal ones.
        var (pattern, first) = (dice.NextSingle(), dice.Next(prizes.Count));
        if (pattern >= 0.4f)
        {
            // Takes consecutive prizes, wrapping at the end of the list: with 5 prizes and first =
            // 4 the columns get 4, 0 and 1. Columns after the third repeat its prize.
            for (var x = 0; x < frame.Length; x++) frame[x][row] = prizes[(first + Math.Min(x, 2)) % prizes.Count];
            return;
        }
        // The offset runs from 1 to Count - 1, so it can't wrap back to first. With 5 prizes,
        // first = 3 and a roll of 2, the result is 6 % 5 = 1.
        var other = (first + 1 + dice.Next(prizes.Count - 1)) % prizes.Count;
        // Below 0.2 the odd prize is in column 0 or 1, otherwise in the middle. With three columns
        // the last one therefore always matches one of its neighbours.
        var odd = pattern < 0.2f ? dice.Next(2) : frame.Length / 2;
        for (var x = 0; x < frame.Length; x++) frame[x][row] = prizes[x == odd ? first : other];
    }

    /// <summary>
    /// Divides the prize of each row with three of a kind among its cells, so that the row gives about one prize in total.
    /// </summary>
    public static void SplitRows(Dictionary<int, List<FrameGridInfo>> columns)
    {
        // Needs at least one column, and each column must be as long as the first. All rows are
        // checked, not just the middle one.
        var reels = columns.Values.ToArray();
        for (var place = 0; place < reels[0].Count; place++)
        {
            if (!IsWin(reels, place, out var total)) continue;
            // Dividing by the number of reels gives the average prize, and dividing again gives
            // the share of a cell. Three cells of 30 make 90 / 9 = 10 each, 30 for the row. The
            // minimum of 1 keeps small prizes from rounding to nothing: three cells of 1 stay at
            // 1.
            var share = Math.Max(1, ((float)total / (reels.Length * reels.Length)).RoundToInt());
            foreach (var reel in reels) reel[place].GivenItem = new(reel[place].GivenItem!.ItemKey, share);
        }
    }

    static bool IsWin(List<FrameGridInfo>[] reels, int place, out int total)
    {
        total = 0;
        var prize = reels[0][place].ItemGiverKeyProvider;
        // An empty first cell is an ordinary loss, while a gap further along the row is logged as
        // an error. The total is complete only when the result is true.
        if (prize is null || reels[0][place].GivenItem is null) return false;
        for (var x = 0; x < reels.Length; x++)
        {
            if (reels[x][place] is not { ItemGiverKeyProvider: { } other, GivenItem: { } given })
            {
                Log.Error($"Spin data has null item giver or given item at ({x},{place})");
                return false;
            }
            if (other != prize) return false;
            total += given.Count;
        }
        return true;
    }
}

/// <summary>Chooses the prizes before each spin.</summary>
[ListedBefore(typeof(State_FillGridOnEnter))]
public class State_SpinEventSetTier : MonoStateComponent
{
    DS_SpinEventGlobal _spinEventGlobal = null!;
    DS_SpinEventGlobalPersistent _spinEventGlobalPersistent = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _spinEventGlobal = DS_SpinEventGlobal.GlobalSingle;
        _spinEventGlobalPersistent = DS_SpinEventGlobalPersistent.GlobalSingle;
        var spin = GlobalDataSets.GetDataSet<DS_Spin>();
        spin.onReadyToSpinChanged += OnReadyToSpinChanged;
        UntilExit(() => spin.onReadyToSpinChanged -= OnReadyToSpinChanged);
        // The event only reports later changes, so the first tier is chosen here.
        SetTier();
    }

    void OnReadyToSpinChanged(IActor actor, bool isReadyToSpin)
    {
        if (isReadyToSpin) SetTier();
    }

    void SetTier() => _spinEventGlobal.SelectedItemTier = SpinEventRules.ChooseTier(_spinEventGlobal,
        _spinEventGlobalPersistent.SpinEventTotalSpinCount.Value,
        DefaultPlayerInventory.GetItemCount(_spinEventGlobal.SpinEventTicketItemKey));
}

/// <summary>Applies the chosen prizes to the reels.</summary>
[ListedAfter(typeof(State_GenerateSpinFrames)), ListedBefore(typeof(State_FillGridOnEnter))]
public class State_ApplySpinEventTierItems : MonoStateComponent
{
    [Authored] EventField<GenerateSpinFrameArgs> _generateSpinFrame = new();
    DS_SpinEventGlobal _spinEventGlobal = null!;
    DS_Spin _spin = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _spinEventGlobal = DS_SpinEventGlobal.GlobalSingle;
        _spin = GlobalDataSets.GetDataSet<DS_Spin>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_generateSpinFrame, OnGenerateFrame);
        // Apply and OnGenerateFrame both expect a map, so it must exist before either runs.
        _spin.SpinItemFrequencyMap = [];
        // The tier may have been selected before this state subscribed, so it is applied once by
        // hand.
        Apply(_spinEventGlobal.SelectedItemTier);
        _spinEventGlobal.onSelectedItemTierChanged += ApplySelectedTier;
        _spin.onSpinDataFilled += SpinEventRules.SplitRows;
        // A subscription left behind would divide each win twice: shares of 10 would shrink to 30
        // / 9, which is 3.
        UntilExit(() =>
        {
            _spinEventGlobal.onSelectedItemTierChanged -= ApplySelectedTier;
            _spin.onSpinDataFilled -= SpinEventRules.SplitRows;
        });
    }

    void ApplySelectedTier(SpinEventItemTier old, SpinEventItemTier tier) => Apply(tier);

    void Apply(SpinEventItemTier tier)
    {
        SpinEventRules.FillWeights(_spin.SpinItemFrequencyMap!, _spinEventGlobal, tier);
        _spin.SpinItemCountMultiplier = tier.ValueMultiplier;
    }

    void OnGenerateFrame(EventArgs eventArgs, GenerateSpinFrameArgs args) =>
        SpinEventRules.FillMiddleRow(args.FilledFrame, args.Height / 2, _spin.SpinItemFrequencyMap!,
            _spinEventGlobal.SelectedItemTier.EmptyChance, Chance.Generator);
}
