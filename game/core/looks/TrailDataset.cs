namespace Blastrix;

public class TrailDataset : DataSet
{
    public TrailRenderer Trail;
}

public class TrailManifest : TemplateSingleDataManifest<TrailDataset>;

[Toolkit]
public class ListTrailManifest : TemplateDataListManifest<TrailDataset>;
