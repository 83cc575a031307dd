namespace Blastrix;

/// <summary>
/// Saves regularly and when a run ends, so that a crash loses at most 20 seconds. Saving the global data includes the inventories, which
/// also save the holes and the ore of the map. Only changed data is written.
/// </summary>
public class State_Autosave : MonoStateComponent
{
    /// <summary>In real seconds. Half a second of the 20 is reserved for writing.</summary>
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
        if ((_unsavedSeconds += Clock.RealDelta) >= _interval) Save();
    }

    void Save()
    {
        _unsavedSeconds = 0;
        GlobalEvents.SaveAllGlobalPersistentData();
    }
}
