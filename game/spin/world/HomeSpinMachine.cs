namespace Blastrix;

/// <summary>The spin machine beside the home station. It is there from a certain stored level on.</summary>
public class HomeSpinMachine : HomeGroundThing
{
    [Authored] int _fromLevel = 1;
    DS_PlayerExpGlobalPersistent? _progress;

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        _progress = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _progress.OnPlayerLevelChanged += OnLevelChanged;
        DataSetRegistry<HomeSpinMachine>.ShareData(null, this);
        Evaluate(_progress.PlayerLevel);
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        _progress?.OnPlayerLevelChanged -= OnLevelChanged;
        DataSetRegistry<HomeSpinMachine>.UnShareData(null, this);
    }

    void OnLevelChanged(int old, int level) => Evaluate(level);
    void Evaluate(int level) => _thing.SetActive(level >= _fromLevel);
}

public class HomeSpinMachineButton : HomeGroundButton<HomeSpinMachine>
{
    protected override void OnClicked() => GlobalServices.GetService<ISpinPanelRequestProvider>().OpenSpinPanel();
}
