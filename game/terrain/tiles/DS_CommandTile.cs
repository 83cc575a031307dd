namespace Blastrix;

/// <summary>Who carries a cut: cells that exist, and the numbers of those that don't.</summary>
public class CutCommandListeners
{
    public readonly List<IGameCommandListener<CutCommandArgs>> ActiveListeners = [];
    public readonly List<int> InActiveListenerIDs = [];

    public bool IsEmpty => ActiveListeners.Count == 0 && InActiveListenerIDs.Count == 0;
}

/// <summary>All cuts of a tile. What is here is saved, and cut again whenever a cell's pixels are made anew.</summary>
public class DS_CommandTile : DataSet
{
    readonly Dictionary<CutCommandArgs, CutCommandListeners> _gameCommands = [];

    public Dictionary<CutCommandArgs, CutCommandListeners> GameCommands => _gameCommands;
    public Routine? CommandApplyRoutine { get; set; }
    public bool IsCommandRoutineWorking { get; set; }
    /// <summary>While set, cells record nothing and nothing is played back.</summary>
    public bool CommandsBlocked { get; set; }
    /// <summary>How many pairs of a cut and a cell there are.</summary>
    public int TotalCutCommandCount { get; set; }
    /// <summary>Whether anything has come or gone since the cuts were last saved.</summary>
    public bool HasChanged { get; set; }

    public void AddCommand(CutCommandArgs command, IGameCommandListener<CutCommandArgs> commandListener)
    {
        EntryOf(command).ActiveListeners.Add(commandListener);
        CountChange(1);
    }

    public void AddCommand(CutCommandArgs command, int commandListenerID)
    {
        EntryOf(command).InActiveListenerIDs.Add(commandListenerID);
        CountChange(1);
    }

    public void RemoveCommand(CutCommandArgs command, IGameCommandListener<CutCommandArgs> commandListener)
    {
        if (_gameCommands.TryGetValue(command, out var entry) && entry.ActiveListeners.Remove(commandListener)) OnRemoved(command, entry);
    }

    public void RemoveCommand(CutCommandArgs command, int commandListenerID)
    {
        if (_gameCommands.TryGetValue(command, out var entry) && entry.InActiveListenerIDs.Remove(commandListenerID)) OnRemoved(command, entry);
    }

    /// <summary>A cell that carries the cut has come to life.</summary>
    public void MoveToActivatedCommand(CutCommandArgs command, IGameCommandListener<CutCommandArgs> commandListener)
    {
        var entry = EntryOf(command);
        entry.ActiveListeners.Add(commandListener);
        entry.InActiveListenerIDs.Remove(commandListener.CommandListenerID);
    }

    /// <summary>A cell that carries the cut goes away.</summary>
    public void MoveToInactivateCommand(CutCommandArgs command, IGameCommandListener<CutCommandArgs> commandListener)
    {
        var entry = EntryOf(command);
        entry.ActiveListeners.Remove(commandListener);
        entry.InActiveListenerIDs.Add(commandListener.CommandListenerID);
    }

    public void Clear()
    {
        _gameCommands.Clear();
        TotalCutCommandCount = 0;
        HasChanged = true;
    }

    /// <summary>Cuts every living cell once more, one cell a frame.</summary>
    public IEnumerator ApplyCommands()
    {
        var cutsByCell = new OrderedDictionary<IGameCommandListener<CutCommandArgs>, List<CutCommandArgs>>();
        foreach (var (cut, entry) in _gameCommands)
            foreach (var cell in entry.ActiveListeners)
            {
                if (!cutsByCell.TryGetValue(cell, out var cuts)) cutsByCell.Add(cell, cuts = []);
                cuts.Add(cut);
            }

        foreach (var (cell, cuts) in cutsByCell)
        {
            foreach (var cut in cuts) cell.ApplyCommand(cut);
            yield return null;
        }
        yield return null;
        foreach (var cell in cutsByCell.Keys) cell.CommandEnded();
    }

    CutCommandListeners EntryOf(CutCommandArgs command)
    {
        if (!_gameCommands.TryGetValue(command, out var entry)) _gameCommands.Add(command, entry = new());
        return entry;
    }

    void OnRemoved(CutCommandArgs command, CutCommandListeners entry)
    {
        if (entry.IsEmpty) _gameCommands.Remove(command);
        CountChange(-1);
    }

    void CountChange(int step)
    {
        TotalCutCommandCount += step;
        HasChanged = true;
    }
}
