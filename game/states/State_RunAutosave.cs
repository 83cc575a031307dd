namespace Blastrix;

/// <summary>
/// Saves a run while it goes on and once more as it ends, so that a crash costs at most 20 seconds of it. Saving the global
/// data includes the inventories, which take along the holes and the ore of the map; only what has changed is written.
/// </summary>
public class State_RunAutosave : MonoStateComponent
{
    /// <summary>Real seconds. Half a second of the 20 is left for the disk.</summary>
    [Authored] float _interval = 19.5f;
    float _unsavedSeconds;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, Tick);
        BrixGameStateEventProvider.OnPreBaseBlackScreen += Save;
        UntilExit(() => BrixGameStateEventProvider.OnPreBaseBlackScreen -= Save);
    }

    void Tick()
    {
        if (BrixGameStateProvider.GameState is not (BlastrixGameState.Release or BlastrixGameState.PreBase)) _unsavedSeconds = 0;
        else if ((_unsavedSeconds += Clock.RealDelta) >= _interval) Save();
    }

    void Save()
    {
        _unsavedSeconds = 0;
        GlobalEvents.SaveAllGlobalPersistentData();
    }
}
