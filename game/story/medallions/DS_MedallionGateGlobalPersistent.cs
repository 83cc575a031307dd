namespace Blastrix;

/// <summary>The medallions collected for each gate, and which gates are open.</summary>
public class DS_MedallionGateGlobalPersistent : DS_CloudDatabaseSynced
{
    const int Completed = -1;

    /// <summary>One bit for each medallion, by gate ID.</summary>
    [Authored] Dictionary<string, int> _medallionGateCollectedMedallions = [];

    /// <summary>Raised once for each gate, with its ID.</summary>
    public event Action<string>? OnMedallionGateCompleted;

    public override string TableName => "Environment";

    public static string GetGateID(IActor gate) => gate.CategoryID is null ? gate.ActorID : $"{gate.CategoryID}_{gate.ActorID}";

    public bool IsMedallionGateCompleted(IActor gate) => IsMedallionGateCompleted(GetGateID(gate));
    public bool IsMedallionCollected(IActor gate, int index) => IsMedallionCollected(GetGateID(gate), index);
    public void CollectMedallion(IActor gate, int index) => CollectMedallion(GetGateID(gate), index);
    public void CompleteMedallionGate(IActor gate) => CompleteMedallionGate(GetGateID(gate));

    public bool IsMedallionGateCompleted(string gateID) => MaskOf(gateID) == Completed;
    public bool IsMedallionCollected(string gateID, int index) => (MaskOf(gateID) & 1 << index) != 0;

    public void CollectMedallion(string gateID, int index)
    {
        if (IsMedallionCollected(gateID, index)) return;
        var mask = _medallionGateCollectedMedallions[gateID] = MaskOf(gateID) | 1 << index;
        Log.Info($"Collected medallion index {index} for gate {gateID}. New mask: {mask}");
        SaveData(null);
    }

    public void CompleteMedallionGate(string gateID)
    {
        if (IsMedallionGateCompleted(gateID)) return;
        _medallionGateCollectedMedallions[gateID] = Completed;
        OnMedallionGateCompleted.InvokeSafe(gateID);
        SaveData(null);
    }

    int MaskOf(string gateID) => _medallionGateCollectedMedallions.GetValueOrDefault(gateID);
}

public class DS_MedallionGateGlobal : DataSet<DS_MedallionGateGlobal>
{
    public GenericKey MedallionPanelKey;

    /// <summary>Loads the medallions panel for the rest of the run, and passes it to the callback when it is ready.</summary>
    public void UsePanel(Func<IMedallionPanel, Task> show, Action<IActor?>? onCancelled = null)
    {
        if (!GlobalServices.TryGetService<IGameStateDependentPanelProvideService>(out var panels)) return;
        panels.PreparePanel(MedallionPanelKey, panel => show(panel.GetDataSet<IMedallionPanel>()).Forget(), onCancelled, false,
            BlastrixGameState.Release);
    }
}

public class MNF_MedallionGateGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_MedallionGateGlobal> _global = new();
    [Authored] DSInstaller<DS_MedallionGateGlobalPersistent> _persistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _global.InstallField(actor);
        _persistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_global, _persistent];
}
