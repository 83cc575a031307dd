namespace Blastrix;

/// <summary>The spin machine beside the home station.</summary>
public class HomeSpinMachine : HomeGroundThing
{
    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        DataSetRegistry<HomeSpinMachine>.ShareData(null, this);
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        DataSetRegistry<HomeSpinMachine>.UnShareData(null, this);
    }
}

public class HomeSpinMachineButton : HomeGroundButton<HomeSpinMachine>
{
    protected override void OnClicked() => GlobalServices.GetService<ISpinPanelRequestProvider>().OpenSpinPanel();
}
