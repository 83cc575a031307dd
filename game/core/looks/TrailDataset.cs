namespace Blastrix;

public class TrailDataset : DataSet
{
    public TrailRenderer Trail = null!;
}

public class TrailManifest : TemplateSingleDataManifest<TrailDataset>;

public class ListTrailManifest : TemplateDataListManifest<TrailDataset>;
