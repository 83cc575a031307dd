/*
 * Holds a badge's data and passes its life cycle on to its mission. The mission interfaces are
 * optional, so the casts skip whatever a mission does not implement. OnInitializeData hands over
 * the context, Initialize the item's key and then the start signal, and OnRemoveData stops the
 * mission. SOContext_Badge installs the badge together with its icon getter.
 */
namespace Blastrix;

/// <summary>A badge, with its mission, sprites and reward.</summary>
public class DS_Badge : DataSet, IInitializedNorvaneObject<ItemKeyProvider>
{
    public IMission? Mission;
    public Sprite? Icon;
    /// <summary>The badge without colours, for showing the missing progress.</summary>
    public Sprite? LockedIcon;
    public string Title = "";
    /// <summary>In cents.</summary>
    public int PocketMoney;

    public bool IsInitialized { get; set; }
    /// <summary>From 0 to 1.</summary>
    public float Progress => Mission is { } mission ? mission.GetCurrentProgress() / Math.Max(mission.GetTargetProgress(), 1) : 0;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        (Mission as IInitializedNorvaneObject<IDataSetContext?>)?.Initialize(context);
    }

    /// <summary>
    /// The mission starts last, when it has already received its key.
    /// </summary>
    public void Initialize(ItemKeyProvider initializeParameter)
    {
        IsInitialized = true;
        (Mission as IInitializedNorvaneObject<string>)?.Initialize(initializeParameter.Key);
        (Mission as IInitializedNorvaneObject<ItemKeyProvider>)?.Initialize(initializeParameter);
        (Mission as IStartableMission)?.Start(initializeParameter.Key);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        (Mission as IStartableMission)?.Stop();
    }

    /// <summary>
    /// The mission is saved even if the badge itself is not persistent.
    /// </summary>
    public override void SaveData(string? category)
    {
        if (IsPersistent) base.SaveData(category);
        (Mission as IPersistentMissionData)?.SaveData();
    }
}

public class SOContext_Badge : ItemKeyProviderDataSetContext
{
    public DSInstaller<DS_Badge> Badge = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();

    public override IDataSetInstaller[] GetInstallers()
    {
        // Set before the installers are returned, so that it is in place when the caller uses
        // them.
        PersistenceID = name;
        return [Badge, IconGetter];
    }
}
