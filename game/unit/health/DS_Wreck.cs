namespace Blastrix;

/// <summary>Remembers that the haul on its way home comes from a wrecked unit, which leaves a part of it in the mine.</summary>
public class DS_Wreck : DataSet<DS_Wreck>
{
    /// <summary>The share of the haul's worth that a wreck brings home.</summary>
    const float ShareKept = 2 / 3f;

    public bool IsHaulWrecked;

    public float HaulShare => IsHaulWrecked ? ShareKept : 1;
}

public class MNF_Wreck : TemplateSingleDataManifest<DS_Wreck>;
