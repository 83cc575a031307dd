namespace Blastrix;

/// <summary>Fills the statistics table with the player's last runs, by their number.</summary>
public class State_LastRunsTable : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BrixStatTable> _table = new();
    [Authored, Resolved] DSGetter<DS_AttemptStatPersistent> _attempts = DSGetter<DS_AttemptStatPersistent>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        _table.Required.StatDictionary.Clear();
        foreach (var (number, run) in _attempts.Required.AttemptStat.OrderBy(run => run.Key))
            _table.Required.StatDictionary.Add(number, run);
    }
}
