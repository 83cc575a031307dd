/*
 * Keeps one pooled column per entry of ColumnDatas and scales the heights to the values shown.
 * SetChart runs on entering, so data written earlier is drawn, and again at each
 * onUpdateChartRequested. It takes or returns columns until ColumnInstances matches the data index
 * by index, and leaving the state returns them all.
 */
namespace Blastrix;

/// <summary>Draws a bar chart, and updates it when its values change.</summary>
public class State_ChartControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Chart> _chartData = new();

    DS_Chart Chart => _chartData.Required;
    float MaxHeight => Chart.MaxColumnHeight;
    float MinHeight => Chart.MinColumnHeight;
    List<ChartColumn> ChartColumnInstances => Chart.ColumnInstances;
    List<ChartColumnData> ChartColumnData => Chart.ColumnDatas;

    protected override void OnEnter()
    {
        base.OnEnter();
        SetChart();
        var chart = Chart;
        chart.onUpdateChartRequested += SetChart;
        UntilExit(() => chart.onUpdateChartRequested -= SetChart);
    }

    protected override void OnExit()
    {
        base.OnExit();
        KeepColumns(0);
    }

    public void SetChart()
    {
        // The scale begins at the smallest value, not at 0, while its top is at least 0: values of
        // -5 and -2 give -5 and 0. Without data both are 0.
        var min = ChartColumnData.Count == 0 ? 0 : ChartColumnData.Min(column => column.Value);
        var max = Math.Max(0, ChartColumnData.Count == 0 ? 0 : ChartColumnData.Max(column => column.Value));
        var pattern = Chart.ChartBGImageBasePixelPerUnitMultiplier + max * Chart.ChartBGImagePixelPerUnitMultiplier;
        // With the default multipliers, a maximum of 2 gives 1 + 2 * 1 = 3, and one of 10 gives
        // 11, limited to 4.
        Chart.ChartBGImage.SetValue(Math.Clamp(pattern, 0, Chart.ChartBGImageMaxPixelPerUnitMultiplier), animated: true);

        while (ChartColumnInstances.Count < ChartColumnData.Count) AddColumn();
        KeepColumns(ChartColumnData.Count);
        for (var i = 0; i < ChartColumnData.Count; i++)
        {
            // The first value is at the end, on the right.
            ChartColumnInstances[i].transform.SetAsFirstSibling();
            var height = ChartColumnData[i].Value.Map(min, max, MinHeight, MaxHeight);
            ChartColumnInstances[i].SetColumn(ChartColumnData[i], height, MaxHeight, isSpecial: i == 0);
        }

        Show(Chart.MaxValueText, max, ChartColumnData.Count > 0);
        // With a single value of 0 or more, the minimum would only repeat the maximum.
        Show(Chart.MinValueText, min, ChartColumnData.Count > 1);
    }

    static void Show(Progressor text, float value, bool isShown)
    {
        text.sceneObject.SetActive(isShown);
        if (isShown) text.SetValue(value, animated: true);
    }

    void AddColumn()
    {
        var column = GOPool!.Retrieve(Chart.ChartColumnBlueprint, Chart.ChartSpawnPosition)!;
        column.transform.LocalScale = Vector3.One;
        column.transform.LocalPosition = Vector3.Zero;
        ChartColumnInstances.Add(column.GetComponent<ChartColumn>()!);
    }

    void KeepColumns(int count)
    {
        // Backwards, so that RemoveAt does not shift the columns still to be visited.
        for (var i = ChartColumnInstances.Count - 1; i >= count; i--)
        {
            ChartColumnInstances[i].GetComponent<GOPoolMember>()!.ReturnToPool();
            ChartColumnInstances.RemoveAt(i);
        }
    }
}
