namespace Norvane;

/// <summary>A requested slot and its priority.</summary>
public struct OccupationIntentInfo
{
    [Authored("slot")] public GenericKey SlotKey;
    public int Priority;
    /// <summary>True if the occupier does not need this slot.</summary>
    public bool IsOptional;

    public readonly string ID => SlotKey.ID;
}

/// <summary>An occupied slot, or an empty entry for a free one.</summary>
public readonly record struct OccupationInfo(SlotOccupierDataSet? Occupier, OccupationIntentInfo IntentInfo)
{
    public string ID => IntentInfo.ID;
    public int Priority => IntentInfo.Priority;

    public bool CompareOccupantIsSame(SlotOccupierDataSet occupier) => Occupier is not null && Occupier.CompareOccupantIsSame(occupier);
}

/// <summary>The slots of another actor that this one requests. All copies of one blueprint count as the same occupier.</summary>
public class SlotOccupierDataSet : DataSet
{
    [Authored] List<OccupationIntentInfo> _occupiedSlots = [];
    readonly Dictionary<string, OccupationIntentInfo> _idToSlots = [];
    IIDDefiner? _idDefiner;

    public List<OccupationIntentInfo> OccupiedSlots => _occupiedSlots;
    public Dictionary<string, OccupationIntentInfo> IDToSlots => _idToSlots;
    public string BlueprintID => _idDefiner?.ID ?? Actor?.ActorID ?? "";

    public bool CompareOccupantIsSame(SlotOccupierDataSet other) => BlueprintID == other.BlueprintID;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _idDefiner = Actor?.GetComponent<IIDDefiner>();
        foreach (var intent in _occupiedSlots)
            if (!_idToSlots.TryAdd(intent.ID, intent))
                Log.Error($"{context?.name} lists the slot {intent.ID} twice. The first entry is used.");
    }
}

public class SlotOccupierManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<SlotOccupierDataSet> _dataSet = new();

    public override void OnInstallManifestData(IActor? actor) => _dataSet.InstallField(actor);
}
