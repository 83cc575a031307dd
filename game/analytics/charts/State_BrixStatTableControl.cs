/*
 * Lets the player choose with four tabs which value of the stored StatPacks a chart compares. The
 * state's OnEnter picks the tab that is already on, or else the coin tab, and then follows the
 * toggles. Their handlers go through Choose, which writes the columns to the shared DS_Chart,
 * requests a redraw, switches the other followed tabs off and sets the label. The keys are read
 * once on entering, so statistics added later appear after the next entry.
 */
namespace Blastrix;

/// <summary>Statistics for comparison in a chart, and the tabs for selecting the displayed value.</summary>
public class DS_BrixStatTable : DataSet
{
    public IChartColumnTextDefiner ChartColumnTextDefiner;
    public Toggle CoinToggle, DestructionToggle, BombCountToggle, MineCountToggle;
    /// <summary>In front of the chart's sheet, for the selected tab.</summary>
    public RectTransform TogglesFrontContainer;
    public RectTransform TogglesBackContainer;
    public Label TabLabel;

    /// <summary>By the number in the column's label. The last one is the newest.</summary>
    public Dictionary<int, StatPack> StatDictionary { get; } = [];
}

public class MNF_BrixStatTable : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BrixStatTable> _table = new();

    public override void OnInstallManifestData(IActor? actor) => _table.InstallField(actor);
}

/// <summary>Shows a value of the newest statistics in a chart, the newest first.</summary>
[ListedAfter(typeof(State_LastRunsTable))]
public class State_BrixStatTableControl : MonoStateComponent
{
    const int MaxColumns = 5;

    [Authored, Resolved] DSGetter<DS_Chart> _chartData = new();
    [Authored, Resolved] DSGetter<DS_BrixStatTable> _tableData = new();
    readonly List<Toggle> _toggles = [];
    List<int> _reverseKeys = [];
    Toggle _selected = null!;

    DS_Chart Chart => _chartData.Required;
    DS_BrixStatTable StatTable => _tableData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _reverseKeys = [.. StatTable.StatDictionary.Keys.Reverse()];
        _toggles.Clear();
        if (StatTable.DestructionToggle.IsOn) GenerateChartDataForTerrain(true);
        else if (StatTable.BombCountToggle.IsOn) GenerateChartDataForBombCount(true);
        else if (StatTable.MineCountToggle.IsOn) GenerateChartDataForMineCount(true);
        else
        {
            StatTable.CoinToggle.IsOn = true;
            GenerateChartDataForCoin(true);
        }
        // Subscribed after the first choice, so that switching the coin toggle on above does not
        // run its handler as well.
        Follow(StatTable.CoinToggle, GenerateChartDataForCoin);
        Follow(StatTable.DestructionToggle, GenerateChartDataForTerrain);
        Follow(StatTable.BombCountToggle, GenerateChartDataForBombCount);
        Follow(StatTable.MineCountToggle, GenerateChartDataForMineCount);
    }

    void Follow(Toggle toggle, Action<bool> handler)
    {
        toggle.Changed += handler;
        UntilExit(() => toggle.Changed -= handler);
        _toggles.Add(toggle);
    }

    public void GenerateChartDataForCoin(bool isToggled) =>
        Choose(StatTable.CoinToggle, isToggled, "Earning", pack => pack.CollectedMineValue);
    public void GenerateChartDataForTerrain(bool isToggled) =>
        Choose(StatTable.DestructionToggle, isToggled, "Soil", pack => pack.DeformedTerrain);
    public void GenerateChartDataForBombCount(bool isToggled) =>
        Choose(StatTable.BombCountToggle, isToggled, "Bomb Count", pack => pack.UsedBombCount);
    public void GenerateChartDataForMineCount(bool isToggled) =>
        Choose(StatTable.MineCountToggle, isToggled, "Mine Count", pack => pack.CollectedMineCount);

    void Choose(Toggle toggle, bool isToggled, string label, Func<StatPack, float> value)
    {
        // Off arrives in two cases: a click on the selected tab, and SetToggle switching off the
        // others. After a change from coins to soil, _selected is already the soil toggle, so the
        // coin toggle's call ends here without effect.
        if (!isToggled)
        {
            if (toggle == _selected) toggle.SetQuietly(true); // a second click keeps the tab selected
            return;
        }
        GenerateChartData(value);
        SetToggle(toggle);
        StatTable.TabLabel.Text = label;
    }

    void GenerateChartData(Func<StatPack, float> value)
    {
        Chart.ColumnDatas.Clear();
        // At most five, the newest first: keys 1 to 7 give 7, 6, 5, 4, 3, and the chart highlights
        // the first. With fewer keys there are fewer columns.
        foreach (var key in _reverseKeys.Take(MaxColumns))
            Chart.ColumnDatas.Add(new(value(StatTable.StatDictionary[key]), StatTable.ChartColumnTextDefiner.GetText(key)));
        // If the chart's state is not listening yet, the request has no effect, but that state
        // draws the same ColumnDatas when it enters.
        Chart.RequestUpdate();
    }

    void SetToggle(Toggle selected)
    {
        // Set before the loop, because switching a toggle off there calls back into Choose, which
        // compares with _selected.
        _selected = selected;
        foreach (var toggle in _toggles)
        {
            toggle.transform.SetParent(toggle == selected ? StatTable.TogglesFrontContainer : StatTable.TogglesBackContainer, false);
            if (toggle != selected) toggle.IsOn = false;
        }
    }
}
