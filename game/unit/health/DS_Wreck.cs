namespace Blastrix;

/// <summary>Marks the current haul as that of a wrecked unit, which loses a part of it.</summary>
public class DS_Wreck : DataSet<DS_Wreck>
{
    /// <summary>The share of the haul's value that is kept.</summary>
    const float ShareKept = 2 / 3f;

    public bool IsHaulWrecked;

    public float HaulShare => IsHaulWrecked ? ShareKept : 1;
}

public class MNF_Wreck : TemplateSingleDataManifest<DS_Wreck>;
