namespace Blastrix;

/// <summary>The rewards that a panel shows, first one by one and then together, and the widgets it shows them in.</summary>
public class DS_ObtainedItemPanel : DataSet
{
    /// <summary>Tells the items which of their displays is wanted.</summary>
    public string PanelRequestID = "Default";
    /// <summary>Shows every item that has no display of its own, or whose display fails to load.</summary>
    public SceneObject DefaultDisplay;

    public float ObtainedItemInitialDelay = 1;
    public bool AutoObtainFirstItem = true;
    // A panel that shows only the summary leaves these three out.
    [MayBeOmitted] public Transform ObtainedItemSpawn;
    [MayBeOmitted] public Animator ObtainedPerItemPanel;
    [MayBeOmitted] public Button ObtainedPerItemClaimButton;

    public int MinimumItemsToShowSummary = 2;
    public float ObtainedItemTogetherSpawnDelay;
    public SceneObject ObtainedItemTogetherPanel;
    public Transform ObtainedItemTogetherSpawn;

    [RunTime] public Action<ItemKeyProviderCountPackArray>? GivenItemLoopCompleted;
    /// <summary>Raised when the one-by-one reveal has ended; it starts the summary.</summary>
    [RunTime] public Action? ObtainedItemsSingularShowFinished;
    /// <summary>Raised when there are too few items for a summary.</summary>
    [RunTime] public Action? ObtainedItemsTogetherSpawnSkipped;

    /// <summary>What is still to be revealed. Fill it before the panel opens.</summary>
    public ItemKeyProviderCountPackArray GivenItems { get; set; } = [];
    /// <summary>What has been revealed since the panel opened.</summary>
    public List<ItemKeyProviderCountPack> TotalGivenItems { get; set; } = [];
    public IActor? ObtainedItemSingularInstance { get; set; }
    public List<IActor> ObtainedItemSummaryInstances { get; } = [];
}

public class MNF_ObtainedItemPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ObtainedItemPanel> _obtainedItem = new();

    public override void OnInstallManifestData(IActor? actor) => _obtainedItem.InstallField(actor);
}
