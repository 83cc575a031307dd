namespace Blastrix;

/// <summary>
/// The prizes of a spin are decided and saved when it begins, but given when the reels have stopped. In between, the player is owed them:
/// if the machine is closed or the game is killed, they are paid at the next opportunity.
/// </summary>
public static class OwedPrizes
{
    public const string InventoryKey = "OwedPrizes";

    static IInventory Owed => GlobalDataSets.GetDataSet<IInventory>(InventoryKey);

    public static void Pay()
    {
        var owed = Owed;
        if (owed.TotalItemCount == 0) return;
        DefaultPlayerInventory.AddItem(owed.Dictionary.Select(entry => (entry.Key, entry.Value)).ToArray(), false);
        Forgive();
        // When the game quits, only what is saved explicitly is written after this. Otherwise the next start would pay them again.
        Save();
        DefaultPlayerInventory.SaveData();
    }

    internal static void Note(ItemKeyProviderCountPack prize) => Owed.AddItem(prize.ItemKey.Key, prize.Count, false);
    internal static void Forgive() => Owed.RemoveAll(false);
    /// <summary>Everything else is saved with it. To save the player's inventory would do nothing while that is unchanged.</summary>
    internal static void Save() => Owed.SaveData(null);
}

/// <summary>Saves what each spin of a machine will give. Every spin machine needs one.</summary>
public class State_OwedPrizes : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored, Resolved] DSGetter<DS_GridXYSystem> _grid = new();
    /// <summary>True if only three of a kind win.</summary>
    [Authored] bool _paysOnlyWins;

    protected override void OnEnter()
    {
        base.OnEnter();
        OwedPrizes.Pay();
        var spin = _spin.Required;
        spin.onSpinDataFilled += NoteMiddleRow;
        spin.onIsCollectingChanged += OnIsCollectingChanged;
        UntilExit(() =>
        {
            spin.onSpinDataFilled -= NoteMiddleRow;
            spin.onIsCollectingChanged -= OnIsCollectingChanged;
            OwedPrizes.Pay();
        });
    }

    void NoteMiddleRow(Dictionary<int, List<FrameGridInfo>> columns)
    {
        var height = _grid.Required.Height;
        FrameGridInfo[] row = [.. columns.Values.Select(records => records[^(height - height / 2)])];
        if (!_paysOnlyWins || row.All(cell => cell.ItemGiverKeyProvider == row[0].ItemGiverKeyProvider))
            foreach (var cell in row)
                if (cell.GivenItem is { } prize) OwedPrizes.Note(prize);
        OwedPrizes.Save();
    }

    // The prizes are given in this very frame.
    void OnIsCollectingChanged(IActor actor, bool collecting)
    {
        if (collecting) OwedPrizes.Forgive();
    }
}
