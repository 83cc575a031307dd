/*
 * Records which attack chambers and reward rooms are completed, in lists that are synced. A
 * chamber is known by a string made of its category and its persistence ID, which callers can pass
 * directly or have built from an actor.
 */
namespace Blastrix;

/// <summary>Marks the ground of the loaded map.</summary>
public class DS_EnvironmentGlobal : DataSet<DS_EnvironmentGlobal>;

/// <summary>What the player has permanently completed in the ground, on all devices.</summary>
public class DS_EnvironmentGlobalPersistent : DS_CloudDatabaseSynced<DS_EnvironmentGlobalPersistent>
{
    [CloudSyncedVariable] public StringListSyncVar CompletedAttackLayers = new();
    [CloudSyncedVariable] public StringListSyncVar CompletedRewardRooms = new();

    public event Action<string>? OnAttackLayerCompleted;

    public override string TableName => "Environment";

    public void AddCompletedAttackLayer(IActor actor) => AddCompletedAttackLayer(GetActorUniqueID(actor));

    public void AddCompletedAttackLayer(string attackID)
    {
        // A repeated completion adds no entry and causes no event or save, so chambers may report
        // an old one at each initialization.
        if (IsAttackLayerCompleted(attackID)) return;
        CompletedAttackLayers.Add(attackID);
        // Raised after the entry is added, so listeners that query the completion already get
        // true.
        OnAttackLayerCompleted.InvokeSafe(attackID);
        SaveData(null);
    }

    public bool IsAttackLayerCompleted(string layerID) => CompletedAttackLayers.Contains(layerID);
    public bool IsAttackLayerCompleted(IActor actor) => IsAttackLayerCompleted(GetActorUniqueID(actor));

    public static string GetActorUniqueID(IDataSetContext context) => context.CategoryID + "_" + context.PersistenceID;
    /// <summary>
    /// Builds the ID from the map alone, without the actor. It matches only if attackName equals
    /// the actor's PersistenceID.
    /// </summary>
    public static string GetActorUniqueID(ItemKeyProvider mapKey, string attackName) =>
        mapKey.GetDataSet<DS_MapItem>().ActorsCategoryID + "_" + attackName;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // Drops all earlier listeners, so whoever wants the event must subscribe after this has
        // run.
        OnAttackLayerCompleted = null;
    }
}

public class SOManifest_EnvironmentGlobal : SODataSetManifest
{
    public DSInstaller<DS_EnvironmentGlobal> EnvironmentGlobal = new();
    public DSInstaller<DS_EnvironmentGlobalPersistent> EnvironmentGlobalPersistent = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [EnvironmentGlobal, EnvironmentGlobalPersistent];
}
