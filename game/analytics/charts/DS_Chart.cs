namespace Blastrix;

public readonly record struct ChartColumnData(float Value, string Label);

/// <summary>The values and parts of a bar chart.</summary>
public class DS_Chart : DataSet
{
    public SceneObject ChartColumnBlueprint;
    public Transform ChartSpawnPosition;
    public float MaxColumnHeight, MinColumnHeight;
    /// <summary>Controls the scale of the pattern behind the columns.</summary>
    public Progressor ChartBGImage;
    public float ChartBGImageBasePixelPerUnitMultiplier = 1;
    public float ChartBGImageMaxPixelPerUnitMultiplier = 4;
    public float ChartBGImagePixelPerUnitMultiplier = 1;
    public Progressor MaxValueText, MinValueText;

    /// <summary>The first one is highlighted. Call <see cref="RequestUpdate"/> after a change.</summary>
    public List<ChartColumnData> ColumnDatas { get; } = [];
    public List<ChartColumn> ColumnInstances { get; } = [];

    public event Action? onUpdateChartRequested;

    public void RequestUpdate() => onUpdateChartRequested?.Invoke();
}

public class MNF_Chart : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_Chart> _chart = new();

    public override void OnInstallManifestData(IActor? actor) => _chart.InstallField(actor);
}
