namespace Blastrix;

/// <summary>A pocket of fluid in the rock. Its drops hang still until someone wakes them.</summary>
public class DS_FluidGroupControl : DataSet
{
    /// <summary>Relative to <see cref="SpawnParent"/>. Changing their number brings back all collected drops.</summary>
    public Vector2[] FluidDefaultPositions = [];
    public ItemKeyProvider FluidKey;
    public Transform SpawnParent;
    public SceneObject FluidBlueprint;
    public float FluidSize = 0.75f;

    public event Action<IActor>? OnFluidActivationRequested;

    /// <summary>One slot for each position; null while that drop is not out.</summary>
    public FluidActor?[] SpawnedFluids { get; set; } = [];
    public bool IsActive { get; set; }

    /// <summary>Callers ask only where the group still sleeps, and name the drop that was touched.</summary>
    public void RequestActivation(IActor requester) => OnFluidActivationRequested?.Invoke(requester);
}

/// <summary>The drops of a pocket and which of them are collected, index by index. Both are empty until the pocket first begins.</summary>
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
