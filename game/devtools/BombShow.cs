/*
 * Keeps a test range stocked with bombs. On creation it begins a run on the authored map and
 * starts a separate routine, which outlasts the start command. When a run starts, that routine
 * hands out the bombs and regrows the map, then reads the keys every frame until the run ends.
 */
namespace Blastrix;

/// <summary>Starts the bomb range, where every run has all bombs.</summary>
public class BombShow : Component
{
    [Authored] ItemKeyProvider _range;

    static bool IsInRun => MapPlayCommands.IsIn(BlastrixGameState.Release);

    protected override void WhenCreated() => StaticUpdater.StartStaticRoutine(Open(_range));

    /// <summary>Finishes when a run on the range has started.</summary>
    [PlayCommand("range")]
    static IEnumerator Open(ItemKeyProvider range)
    {
        StaticUpdater.StartStaticRoutine(ServeRuns(range));
        return MapPlayCommands.BeginRunOn(range);
    }

    static IEnumerator ServeRuns(ItemKeyProvider range)
    {
        yield return Wait.Until(() => IsInRun && DS_MapLoad.GlobalSingle.ActiveMap == range);
        while (true)
        {
            yield return Wait.Until(() => IsInRun);
            // Each call selects its bomb at level 0, so the reversed order leaves the first of the
            // list selected.
            foreach (var bomb in BombPlayCommands.AllBombs.Reverse()) BombPlayCommands.Select(bomb);
            BombPlayCommands.Regrow();
            for (; IsInRun; ReadKeys()) yield return Wait.Frame;
        }
    }

    static void ReadKeys()
    {
        // The run may have ended during the frame wait, before the loop checks again.
        if (!IsInRun) return;
        if (Keyboard.WasPressed(Key.U)) UpgradeSelectedBomb();
        if (!Keyboard.WasPressed(Key.R)) return;
        BRIXPlayerHelper_Blastrix.MovementTransform.Position = BRIXPlayerHelper_Blastrix.MovementTransform.Position with { Y = 1 };
        BombPlayCommands.Regrow();
    }

    // After the last level, start again with the first one.
    static void UpgradeSelectedBomb()
    {
        var bomb = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!.SelectedBombKey!;
        var upgrades = bomb.GetDataSet<UpgradeAbleItemDataset>();
        var level = upgrades.GetUpgradeLevel(BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IInventory>());
        // With a maximum of 3, level 2 gives 3, and level 3 gives 4 % 4 = 0.
        BombPlayCommands.Select(bomb, (level + 1) % (upgrades.MaxUpgradeLevel + 1));
    }
}
