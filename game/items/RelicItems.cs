namespace Blastrix;

/// <summary>Facts about an artifact for the discovery book.</summary>
public class DS_ArtifactItem : DataSet
{
    /// <summary>In years.</summary>
    public long Age;
    /// <summary>In world units.</summary>
    public int FoundDepth;
}

/// <summary>Facts about a fossil for the discovery book.</summary>
public class DS_FossilItem : DataSet
{
    /// <summary>In millions of years.</summary>
    public long FossilAge;
    /// <summary>In world units.</summary>
    public int FoundDepth;
    /// <summary>The item's own card in the book; by default the chapter's card is used.</summary>
    public LoadableReferenceHandlerSceneObject ItemDiscoveryPanelBlueprint = new();
}
