namespace Blastrix;

/// <summary>A box with the rune that has been waiting for longest, or else with the first buried rune that is still locked.</summary>
public class DS_ItemBox_OrderedRuneBox : DS_ItemBox
{
    DS_RuneGlobalPersistent? _runeGlobalPersistent;

    StringListSyncVar Awaited => (_runeGlobalPersistent ??= GlobalDataSets.GetDataSet<DS_RuneGlobalPersistent>()).AvaitingRuneUnlocks;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _runeGlobalPersistent = null;
    }

    public override bool CanGiveAnyItem() => GetGivenRune() is not null;

    public override List<ItemKeyProviderCountPack> GetGivenItemPack()
    {
        if (GetGivenRune() is not { } rune) return [];
        if (Awaited.Contains(rune.MinimizedKey)) Awaited.Remove(rune.MinimizedKey);
        return [new(rune, 1)];
    }

    /// <summary>Also removes unknown and unlocked runes from the start of the waiting list.</summary>
    public ItemKeyProvider? GetGivenRune()
    {
        var known = InventoryRepresentationKeeper.GlobalSingle.KnownItemMinimizedKeys;
        for (; Awaited.Count > 0; Awaited.RemoveAt(0))
            if (known.TryGetValue(Awaited[0], out var awaited) && !ShouldDiscard(awaited)) return awaited;
        return DS_RuneGlobal.GlobalSingle.RunePlacementDataList.Find(place => place.RuneKey is { } rune && !ShouldDiscard(rune))?.RuneKey;
    }

    public bool ShouldDiscard(ItemKeyProvider rune) => rune.GetDataSet<DS_LockedItem>().IsUnlocked;
}

public class SOContext_ItemBox_OrderedRuneBox : SOContext_ItemBox<DS_ItemBox_OrderedRuneBox>;
