namespace Blastrix;

/// <summary>A pool of material copies, so that an object can change its material without creating a new one each time.</summary>
public class BrixMaterialPool : NonPersistentSingleton<BrixMaterialPool>
{
    /// <summary>All copies of each material.</summary>
    public Dictionary<Material, List<Material>> PooledMaterials { get; } = [];
    /// <summary>The copies that are not in use.</summary>
    public Dictionary<Material, Queue<Material>> AvailablePooledMaterials { get; } = [];

    /// <summary>Returns a copy in the state in which its last user left it.</summary>
    public Material GetPooledMaterial(Material sharedMaterial)
    {
        if (!AvailablePooledMaterials.TryGetValue(sharedMaterial, out var free))
        {
            AvailablePooledMaterials[sharedMaterial] = free = [];
            PooledMaterials[sharedMaterial] = [];
        }
        if (free.TryDequeue(out var known)) return known;
        var copy = Objects.Clone(sharedMaterial);
        PooledMaterials[sharedMaterial].Add(copy);
        return copy;
    }

    public void ReturnPooledMaterial(Material sharedMaterial, Material instance)
    {
        if (AvailablePooledMaterials.TryGetValue(sharedMaterial, out var free)) free.Enqueue(instance);
        else Objects.Destroy(instance);
    }

    protected override void OnInitialize() { }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        foreach (var copies in PooledMaterials.Values)
            foreach (var copy in copies) Objects.Destroy(copy);
        PooledMaterials.Clear();
        AvailablePooledMaterials.Clear();
    }
}
