namespace Blastrix;

/// <summary>What is saved of a chapter of missions: whether the player has come to it.</summary>
public class DS_MissionSectionPersistent : DS_CloudDatabaseSynced, IInitializedNorvaneObject<ItemKeyProvider>
{
    [CloudSyncedVariable, Authored] BoolSyncVar _isUnlocked = new();
    /// <summary>All chapters share one document, in which this ends the names of its fields.</summary>
    public string DataSetNameIdentifier = "";
    ItemKeyProvider _itemKeyProvider = null!;

    /// <summary>The chapter and whether it is open now.</summary>
    public event Action<ItemKeyProvider, bool>? onIsUnlockedChanged;

    public bool IsInitialized { get; set; }
    public override string TableName => "Mission";

    public bool IsUnlocked
    {
        get => _isUnlocked.Value;
        set
        {
            if (_isUnlocked.Value == value) return;
            _isUnlocked.Value = value;
            onIsUnlockedChanged?.Invoke(_itemKeyProvider, value);
            if (IsPersistent) SaveData(null);
        }
    }

    public void Initialize(ItemKeyProvider initializeParameter)
    {
        _itemKeyProvider = initializeParameter;
        IsInitialized = true;
    }

    protected override IEnumerable<(string Name, ISyncVar Variable)> GetSyncedVariables()
    {
        foreach (var (name, variable) in base.GetSyncedVariables()) yield return ($"{name}_{DataSetNameIdentifier}", variable);
    }
}
