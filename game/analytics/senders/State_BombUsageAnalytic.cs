/*
 * Watches the bombs that the player's current unit uses and the way it is fired. Follow moves the
 * subscriptions from the old unit to the new one, both on entry and whenever the unit changes, and
 * on exit it is called with null to detach. Each used bomb is then either reported as a market
 * bomb, counted under the current fire mode, or ignored.
 */
namespace Blastrix;

/// <summary>
/// Reports special bombs, and how the player fires the default bomb: every hundredth one, and each change to automatic fire.
/// </summary>
public class State_BombUsageAnalytic : HandleAnalyticEventsBaseState
{
    const int UsesPerReport = 100;

    [Authored] DSVarGetter<string> _bombName = new();
    [Authored] ItemRepresentationList _marketBombs;
    DS_Blastrix? _blastrix;
    DS_PlayerBlastrix? _playerBlastrix;
    /// <summary>
    /// Automatic and manual shots are counted apart, so 60 of each trigger no report.
    /// </summary>
    int _explodeCountWithAutoFire, _explodeCountWithAutoManual;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Attaches to a unit that already exists, since the change event below only covers later
        // ones.
        Follow(null, BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset);
        UntilExit(() => Follow(null, null));
        // Each map has its own unit.
        BRIXPlayerHelper_Blastrix.onPlayerBlastrixDatasetChanged += Follow;
        UntilExit(() => BRIXPlayerHelper_Blastrix.onPlayerBlastrixDatasetChanged -= Follow);
    }

    void Follow(DS_Blastrix? old, DS_Blastrix? unit)
    {
        // Detaches from the stored units and not from the old parameter, which is null in the
        // calls from OnEnter. This has to happen before the fields are overwritten, or the old
        // unit would keep calling the handlers.
        _blastrix?.onBlastrixUsedUsableItem -= OnBombExploded;
        _playerBlastrix?.onExplodeInputStateChanged -= OnExplodeInputStateChanged;
        (_blastrix, _playerBlastrix) =
            (unit, unit is null ? null : BRIXPlayerHelper_Blastrix.BlastrixActor!.TryGetDataSet<DS_PlayerBlastrix>());
        _blastrix?.onBlastrixUsedUsableItem += OnBombExploded;
        _playerBlastrix?.onExplodeInputStateChanged += OnExplodeInputStateChanged;
    }

    void OnExplodeInputStateChanged(IDataSetContext? unit, PlayerBlastrixExplodeInputState old, PlayerBlastrixExplodeInputState state)
    {
        // Only the switch to automatic fire is reported, not the way back.
        if (state == PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput) Send("InputMode", "AutoExplodeActivated");
    }

    void OnBombExploded(BlastrixUseBombRequestArgs use)
    {
        // The market list is checked first, so a default bomb that is also in it would be reported
        // as special and not counted. A bomb that is neither is ignored.
        if (use.UsedBombItemKeyProvider is not { } bomb) return;
        if (_marketBombs.DSContextDictionary.TryGetValue(bomb.Key, out var context))
            StartRoutine(SendRoutine(_bombName.Get(context)!.Value));
        else if (bomb != _blastrix!.DefaultBomb) return;
        else if (_playerBlastrix!.ExplodeInputState == PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput)
            Count(ref _explodeCountWithAutoFire, "ExplodeMultipleTimesWithAutoExplode");
        else Count(ref _explodeCountWithAutoManual, "ExplodeMultipleTimesWithManualExplode");
    }

    IEnumerator SendRoutine(string bombName)
    {
        // The attempt count is read one frame after the use, not at the moment of it.
        yield return null;
        Send("SpecialBombUsed", bombName, "Attempt", GetAttemptCountRawText());
    }

    void Count(ref int uses, string label)
    {
        // At 99 the next use makes 100, which passes this test, resets the counter and sends one
        // event.
        if (++uses < UsesPerReport) return;
        uses = 0;
        Send("InputMode", label);
    }
}
