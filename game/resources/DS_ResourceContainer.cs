/*
 * Holds an object's contents twice, as live actors in one data set and as plain records to be
 * saved in another, and installs both on the same actor through one manifest.
 */
namespace Blastrix;

/// <summary>An object that contains others.</summary>
[Toolkit]
public class DS_ResourceContainer : DataSet
{
    public Transform? SpawnPoint;

    public List<IActor> SpawnedResources { get; } = [];
}

/// <summary>The saved state of the contained objects.</summary>
[Toolkit]
public class DS_ResourceContainerPersistent : DataSet
{
    public List<PlacedResourceInfo> ResourceInfos = [];
}

/// <summary>
/// As a struct, a record read from the list is a copy; to change its health, write the changed
/// record back to the list.
/// </summary>
public struct PlacedResourceInfo
{
    public string ItemKey;
    public float Health;
    public Vector3 LocalPosition;
}

[Toolkit]
public class MNF_ResourceContainer : MBDataSetManifest
{
    public DSInstaller<DS_ResourceContainer> ResourceContainer = new();
    public DSInstaller<DS_ResourceContainerPersistent> PersResourceContainer = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        ResourceContainer.InstallField(actor);
        PersResourceContainer.InstallField(actor);
    }
}
