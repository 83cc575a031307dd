namespace Blastrix;

/// <summary>
/// Moves the unlocked equipment to its own save file, and restores it from the second back-end if that one has more entries.
/// </summary>
public class EquipmentsSavePreprocess : InitializeSaveFileProcess
{
    [Authored] string _oldFileName = "DefaultImportant";
    [Authored] string _newFileName = "Equipments";

    public string ProcessName => "Unlocked Equipments Save Preprocess";

    static string SaveKey =>
        DataSet.GetSaveKey(DataSetInstallType.Single, typeof(DS_UnlockedEquipments), persistenceID: null, installKey: "");

    public void Process()
    {
        foreach (var service in SaveServiceRegistery.RegisteredSaveServices) Move(service);
        if (NorvaneInitializeReferences.Instance is { SaveServiceReferences: [var first, var second, ..] }) Repair(first, second);
    }

    void Move(ISaveService service)
    {
        if (Read(service, _oldFileName) is not { } record) return;
        service.TrySave(SaveKey, _newFileName, record);
        // Only delete the old entry when the new one is stored, because it is the only copy until then.
        if (Read(service, _newFileName) is { } stored && stored.UnlockedEquipments.SequenceEqual(record.UnlockedEquipments))
            service.DeleteKey(SaveKey, _oldFileName);
    }

    void Repair(ISaveService first, ISaveService second)
    {
        if (Read(first, _newFileName) is not { } record || Read(second, _newFileName) is not { } spare) return;
        if (record.UnlockedEquipments.Count >= spare.UnlockedEquipments.Count) return;
        record.UnlockedEquipments = spare.UnlockedEquipments;
        first.TrySave(SaveKey, _newFileName, record);
    }

    static DS_UnlockedEquipments? Read(ISaveService service, string file) =>
        service.TryGetSave<DS_UnlockedEquipments>(SaveKey, file, out var record) ? record : null;
}
