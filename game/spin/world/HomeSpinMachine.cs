namespace Blastrix;

/// <summary>
/// The spin machine beside the home station. It is there from a certain stored level on, for a new player once it was announced.
/// </summary>
public class HomeSpinMachine : HomeGroundThing, IHeldBack
{
    const float PopSeconds = 0.4f;

    [Authored] int _fromLevel = 1;
    DS_PlayerExpGlobalPersistent? _progress;

    public string Announcement => "SpinMachine";
    public bool IsDue => _progress!.PlayerLevel >= _fromLevel;

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        _progress = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _progress.OnPlayerLevelChanged += OnLevelChanged;
        DataSetRegistry<HomeSpinMachine>.ShareData(null, this);
        Evaluate();
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        _progress?.OnPlayerLevelChanged -= OnLevelChanged;
        FeatureAnnouncement.Forget(this);
        DataSetRegistry<HomeSpinMachine>.UnShareData(null, this);
    }

    public void Reveal()
    {
        Evaluate();
        var (look, size) = (_thing.transform, _thing.transform.LocalScale);
        look.LocalScale = Vector3.Zero;
        look.ScaleTo(size, PopSeconds).Eased(Ease.OutBack);
    }

    void OnLevelChanged(int old, int level) => Evaluate();
    void Evaluate() => _thing.SetActive(IsDue && !FeatureAnnouncement.HoldBack(this));
}

public class HomeSpinMachineButton : HomeGroundButton<HomeSpinMachine>
{
    protected override void OnClicked() => GlobalServices.GetService<ISpinPanelRequestProvider>().OpenSpinPanel();
}
