namespace Blastrix;

/// <summary>Adds the game's options to the developer options once they are unlocked on this computer.</summary>
public class SAB_BlastrixDebugConsoleControl : AmbrelApplicationBehaviour
{
    [Authored] DSGetter<ICoreApplicationPersistentDataSet> _appData = DSGetter<ICoreApplicationPersistentDataSet>.SingleGlobal();
    [Authored] BrixDebugConsoleSettings _settings = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        var application = _appData.GetDataSet(null)!;
        if (DebugPage.StartsUnlocked) application.IsDebuggerValidated = true;
        if (application.IsDebuggerValidated) Set();
        else application.onIsDebuggerValidatedChanged += IsDebuggerValidatedChanged;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        if (_appData.Data is { } application) application.onIsDebuggerValidatedChanged -= IsDebuggerValidatedChanged;
    }

    void IsDebuggerValidatedChanged(IDataSetContext? context, bool oldValue, bool newValue)
    {
        if (newValue) Set();
    }

    void Set()
    {
        _appData.Data!.onIsDebuggerValidatedChanged -= IsDebuggerValidatedChanged;
        DebugPage.Add(_settings, isFirst: true);
    }
}
