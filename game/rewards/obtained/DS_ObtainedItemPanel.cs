namespace Blastrix;

/// <summary>The rewards that a panel shows, first one by one and then together, and its widgets.</summary>
public class DS_ObtainedItemPanel : DataSet
{
    /// <summary>Selects which of an item's displays to use.</summary>
    public string PanelRequestID = "Default";
    /// <summary>The display for all items without their own one, or whose display cannot be loaded.</summary>
    public SceneObject DefaultDisplay;

    public float ObtainedItemInitialDelay = 1;
    public bool AutoObtainFirstItem = true;
    // Panels that only show the summary don't need these three.
    [MayBeOmitted] public Transform ObtainedItemSpawn;
    [MayBeOmitted] public Animator ObtainedPerItemPanel;
    [MayBeOmitted] public Button ObtainedPerItemClaimButton;

    public int MinimumItemsToShowSummary = 2;
    public float ObtainedItemTogetherSpawnDelay;
    public SceneObject ObtainedItemTogetherPanel;
    public Transform ObtainedItemTogetherSpawn;

    [RunTime] public Action<ItemKeyProviderCountPackArray>? GivenItemLoopCompleted;
    /// <summary>Raised when all rewards have been shown one by one; starts the summary.</summary>
    [RunTime] public Action? ObtainedItemsSingularShowFinished;
    /// <summary>Raised if there are too few items for a summary.</summary>
    [RunTime] public Action? ObtainedItemsTogetherSpawnSkipped;

    /// <summary>The rewards that have not been shown yet. Set them before the panel opens.</summary>
    public ItemKeyProviderCountPackArray GivenItems { get; set; } = [];
    /// <summary>The rewards that have been shown since the panel opened.</summary>
    public List<ItemKeyProviderCountPack> TotalGivenItems { get; set; } = [];
    public IActor? ObtainedItemSingularInstance { get; set; }
    public List<IActor> ObtainedItemSummaryInstances { get; } = [];
}

public class MNF_ObtainedItemPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ObtainedItemPanel> _obtainedItem = new();

    public override void OnInstallManifestData(IActor? actor) => _obtainedItem.InstallField(actor);
}
