namespace Blastrix;

/// <summary>What the discovery book tells about an artifact.</summary>
public class DS_ArtifactItem : DataSet
{
    /// <summary>In years.</summary>
    public long Age;
    /// <summary>In world units.</summary>
    public int FoundDepth;
}

/// <summary>What the discovery book tells about a fossil.</summary>
public class DS_FossilItem : DataSet
{
    /// <summary>In millions of years.</summary>
    public long FossilAge;
    /// <summary>In world units.</summary>
    public int FoundDepth;
    /// <summary>A card of its own in the book; without one it gets the chapter's.</summary>
    public LoadableReferenceHandlerSceneObject ItemDiscoveryPanelBlueprint = new();
}
