namespace Blastrix;

/// <summary>A box with a random number of slots. Each one is filled with a bomb, cards or other items.</summary>
public class DS_ItemBox_Standard : DS_ItemBox
{
    /// <summary>A factor for the amounts in the slots.</summary>
    [Authored] float _valueMultiplier = 1;
    /// <summary>A factor for the number of slots.</summary>
    public float TypeCountMultiplier = 1;
    [Authored] bool _giveCoinIfNoOtherItemGiven = true;
    /// <summary>The probability that the first slot contains coins.</summary>
    [Authored] float _coinProbability;
    [Authored] ItemKeyProvider? _coinGivenItem;
    [Authored] ItemProbabilityPack _bombPack = new(), _cardPack = new(), _other = new();

    public float ValueMultiplier => _valueMultiplier;
    public int PlayerLevel => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel;
    public DS_ItemBoxGlobal ItemBoxGlobal => DS_ItemBoxGlobal.GlobalSingle;
    ItemProbabilityPack[] Packs => [_bombPack, _cardPack, _other];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var pack in Packs) pack.Items.IncludedItemsHashSet = null;
    }

    public override bool CanGiveAnyItem() =>
        _giveCoinIfNoOtherItemGiven && _coinGivenItem is not null
        || GetRewardTypeCount() != 0 && (_coinProbability >= 1 || Packs.Any(CanCollectAny));

    public override List<ItemKeyProviderCountPack> GetGivenItemPack()
    {
        List<ItemKeyProviderCountPack> contents = [];
        var slots = GetRewardTypeCount();
        if (slots <= 0) return contents;

        if (_coinProbability > 0 && Chance.Value <= _coinProbability)
        {
            contents.Add(GetCoin());
            slots--;
        }
        if (slots > 0) FillFromPacks(contents, slots);
        if (contents.Count == 0 && _coinGivenItem is not null && (_giveCoinIfNoOtherItemGiven || _coinProbability > 0))
            while (contents.Count < slots) contents.Add(GetCoin());
        return contents;
    }

    public int GetRewardTypeCount()
    {
        var (rows, level) = (ItemBoxGlobal.rewardTypeCountProbabilities, PlayerLevel);
        float Weight(RewardTypeCountProbability row) => row.PlayerLevelProbabilityWeightCurve.Evaluate(level);

        var total = rows.Sum(Weight);
        if (total <= 0) return 0;
        var (roll, sum) = (Chance.Range(0, total), 0f);
        var chosen = Array.Find(rows, row => (sum += Weight(row)) >= roll) ?? rows[^1];
        return (TypeCountMultiplier * chosen.RewardCount).RoundToInt();
    }

    public ItemKeyProviderCountPack GetCoin() => _coinGivenItem!.GetDataSet<IGivenItem>().GetGivenItem(_valueMultiplier);

    public bool CanCollectAny(ItemProbabilityPack pack) =>
        pack.FrequencyPerSelection.Count > 0 && !pack.Items.IncludedItemsHashSet.All(ShouldDiscard);

    public bool ShouldDiscard(ItemKeyProvider givenItemKey) =>
        !givenItemKey.GetDataSet<DS_ItemBoxGivenItem>().CanGiveItem(_valueMultiplier);

    /// <summary>Selects a random item by weight, or the first one if all weights are 0. Returns null for an empty list.</summary>
    public ItemKeyProviderCountPack? GetGivenItem(List<GivenItemInfo> candidates)
    {
        if (candidates.Count == 0) return null;
        var total = candidates.Sum(candidate => candidate.Frequency);
        var (roll, sum) = (total > 0 ? Chance.Range(1, total + 1) : 1, 0);
        var picked = candidates[Math.Max(0, candidates.FindIndex(candidate => (sum += candidate.Frequency) >= roll))];
        return new(picked.GivenItem, picked.Count);
    }

    void FillFromPacks(List<ItemKeyProviderCountPack> contents, int slots)
    {
        List<PackTurn> turns = [.. Packs.Where(CanCollectAny).Select(pack => new PackTurn(pack))];
        while (slots > 0 && turns.Sum(turn => turn.Weight) is > 0 and var total)
        {
            var (roll, sum) = (Chance.Range(0, total), 0);
            var chosen = turns[turns.FindIndex(turn => (sum += turn.Weight) > roll)];

            // If the pack has nothing new to offer, select again for this slot.
            var candidates = chosen.Pack.Items.GetGivenItemInfos(_valueMultiplier);
            candidates.RemoveAll(candidate => candidate.Count <= 0 || contents.Exists(given => given.ItemKey == candidate.GivenItem));
            if (GetGivenItem(candidates) is { } item)
            {
                contents.Add(item);
                slots--;
            }
            if (++chosen.Selections == chosen.Pack.FrequencyPerSelection.Count) turns.Remove(chosen);
        }
    }

    sealed class PackTurn(ItemProbabilityPack pack)
    {
        public ItemProbabilityPack Pack => pack;
        public int Selections { get; set; }
        public int Weight => pack.FrequencyPerSelection[Selections];
    }
}

/// <summary>A group of items for the slots of a box.</summary>
public class ItemProbabilityPack
{
    /// <summary>
    /// The pack's weight for its first, second and later selection in the same box. It cannot be selected more often than that.
    /// </summary>
    public List<int> FrequencyPerSelection = [];
    public GivenItemInfoProviderFromItemBoxGivenItems Items = new();
}

public class SOContext_ItemBox_Standard : SOContext_ItemBox<DS_ItemBox_Standard>;
