namespace Blastrix;

/// <summary>
/// Takes the game to the bomb range and hands out every bomb for each run there. It saves in a folder of its own, so the player's
/// game gains nothing by it.
/// </summary>
public class BombShow : Component
{
    [Authored] ItemKeyProvider _range;

    static bool IsInRun => MapPlayCommands.IsIn(BlastrixGameState.Release);

    protected override void WhenCreated()
    {
        Folders.Persistent = Path.Combine(Folders.Persistent, nameof(BombShow));
        Lessons.AreSkipped = true;
        StaticUpdater.StartStaticRoutine(Open(_range));
    }

    /// <summary>Ends when a run on the range has begun.</summary>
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
            foreach (var bomb in BombPlayCommands.AllBombs.Reverse()) BombPlayCommands.Select(bomb);
            BombPlayCommands.Regrow();
            for (; IsInRun; ReadKeys()) yield return Wait.Frame;
        }
    }

    static void ReadKeys()
    {
        if (!IsInRun) return;
        if (Keyboard.WasPressed(Key.U)) UpgradeSelectedBomb();
        if (!Keyboard.WasPressed(Key.R)) return;
        BRIXPlayerHelper_Blastrix.MovementTransform.Position = BRIXPlayerHelper_Blastrix.MovementTransform.Position with { Y = 1 };
        BombPlayCommands.Regrow();
    }

    // After the last level comes the first again.
    static void UpgradeSelectedBomb()
    {
        var bomb = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!.SelectedBombKey!;
        var upgrades = bomb.GetDataSet<UpgradeAbleItemDataset>();
        var level = upgrades.GetUpgradeLevel(BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IInventory>());
        BombPlayCommands.Select(bomb, (level + 1) % (upgrades.MaxUpgradeLevel + 1));
    }
}
