namespace Blastrix;

/// <summary>The equipment that the player has unlocked and the skins that have been repaired, by minimized item key.</summary>
public class DS_UnlockedEquipments : DS_CloudDatabaseSynced
{
    [CloudSyncedVariable] public StringListSyncVar UnlockedEquipments = new();
    [CloudSyncedVariable] public StringListSyncVar FixedBlastrixs = new();

    public event Action<string>? OnNewEquipmentUnlocked;
    /// <summary>Raised with the old and the new list when the whole list is replaced, as by a download.</summary>
    public event Action<List<string>, List<string>>? OnEquipmentsChanged;

    public override string TableName => "Equipments";
    public bool IsDirty => UnlockedEquipments.IsDirty;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        UnlockedEquipments.onValueChanged += RelayEquipmentsChanged;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        UnlockedEquipments.onValueChanged -= RelayEquipmentsChanged;
    }

    public bool IsEquipmentUnlocked(string equipmentMinimizedKey) => UnlockedEquipments.Contains(equipmentMinimizedKey);
    public bool IsEquipmentUnlocked(ItemKeyProvider equipmentKey) => IsEquipmentUnlocked(equipmentKey.MinimizedKey);
    public void AddUnlockedEquipment(ItemKeyProvider equipmentKey) => AddUnlockedEquipment(equipmentKey.MinimizedKey);

    /// <summary>Returns false if it was already unlocked.</summary>
    public bool AddUnlockedEquipment(string equipmentMinimizedKey)
    {
        if (IsEquipmentUnlocked(equipmentMinimizedKey)) return false;
        UnlockedEquipments.Add(equipmentMinimizedKey);
        OnNewEquipmentUnlocked.InvokeSafe(equipmentMinimizedKey);
        Log.Info("Unlocked new equipment: " + equipmentMinimizedKey);
        SaveData(null);
        return true;
    }

    /// <summary>Returns false if it was already repaired.</summary>
    public bool AddFixedBlastrix(string minimizedKey)
    {
        if (FixedBlastrixs.Contains(minimizedKey)) return false;
        FixedBlastrixs.Add(minimizedKey);
        SaveData(null);
        return true;
    }

    void RelayEquipmentsChanged(List<string> oldList, List<string> newList) => OnEquipmentsChanged?.Invoke(oldList, newList);
}
