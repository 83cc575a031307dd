/*
 * Collects item counts by key until they are shown, in a data set that the manifest below installs
 * and lists for removal.
 */
namespace Blastrix;

/// <summary>Gained items that still have to be shown at the base.</summary>
public class DS_MenuCollectedItemShowRequest : DataSet<DS_MenuCollectedItemShowRequest>
{
    public Dictionary<ItemKeyProvider, int> ShowRequests { get; } = [];

    /// <summary>
    /// A missing key counts as 0, so adding 3 and then 2 of an item leaves one entry of 5.
    /// </summary>
    public void Add(ItemKeyProvider itemKey, int count) => ShowRequests[itemKey] = ShowRequests.GetValueOrDefault(itemKey) + count;
}

public class MNF_MenuCollectedItemShowRequest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MenuCollectedItemShowRequest> _releasePanel = new();

    public override void OnInstallManifestData(IActor? actor) => _releasePanel.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_releasePanel];
}
