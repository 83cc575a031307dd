namespace Blastrix;

/// <summary>A gun that can be drawn for a fight, and how many shots each unit gets.</summary>
public class GunFightGunSelection
{
    public ItemKeyProvider GunKey;
    public int Count;
}

public class DS_EM_GunFightControl : DataSet
{
    public List<GunFightGunSelection> GunSelections = [];
    /// <summary>The gun of this fight.</summary>
    public GunFightGunSelection? GunSelection { get; set; }
}

public class MNF_EM_GunFightControl : TemplateSingleDataManifest<DS_EM_GunFightControl>;
