namespace Blastrix;

/// <summary>A pocket of fluid in the rock. Its drops are frozen until it is activated.</summary>
public class DS_FluidGroupControl : DataSet
{
    /// <summary>Relative to <see cref="SpawnParent"/>. Changing their number brings back all collected drops.</summary>
    public Vector2[] FluidDefaultPositions = [];
    public ItemKeyProvider FluidKey;
    public Transform SpawnParent;
    public SceneObject FluidBlueprint;
    public float FluidSize = 0.75f;

    public event Action<IActor>? OnFluidActivationRequested;

    /// <summary>One entry for each position; null if that drop is not spawned.</summary>
    public FluidActor?[] SpawnedFluids { get; set; } = [];
    public bool IsActive { get; set; }

    /// <summary>Only call it while the group is inactive. Pass the drop that was touched.</summary>
    public void RequestActivation(IActor requester) => OnFluidActivationRequested?.Invoke(requester);
}

/// <summary>
/// The drops of a pocket and which of them are collected, by index. Both are empty until the pocket begins for the first time.
/// </summary>
public class DS_FluidGroupControlPersistent : DS_CloudSaveFileContent
{
    public Vector2[] FluidPositions = [];
    public bool[] FluidCollected = [];
}

public class MNF_FluidGroupControl : MBDataSetManifest
{
    [Authored] DSInstaller<DS_FluidGroupControl> _group = new();
    [Authored] DSInstaller<DS_FluidGroupControlPersistent> _groupPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _group.InstallField(actor);
        _groupPersistent.InstallField(actor);
    }
}
