namespace Blastrix;

/// <summary>
/// The spin machine beside the home station, which moves along to the platform that is the base. It is there from a certain stored level on.
/// </summary>
public class HomeSpinMachine : Component
{
    const string SelectedBaseKey = "SelectedBase";

    [Authored] int _fromLevel = 1;
    [Authored] SceneObject _machine;
    [Authored] Vector2 _size;
    DS_PlayerExpGlobalPersistent? _progress;

    public bool IsThere => _machine.ActiveSelf;
    public Vector3 LowerLeft => transform.Position - new Vector3(_size.X / 2, 0, 0);
    public Vector3 UpperRight => transform.Position + new Vector3(_size.X / 2, _size.Y, 0);

    protected override void WhenEnabled()
    {
        _progress = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _progress.OnPlayerLevelChanged += OnLevelChanged;
        DataSetRegistry<HomeSpinMachine>.ShareData(null, this);
        BrixGameStateProvider.onPlayerInPreBaseChanged += OnBaseChanged;
        BrixGameStateProvider.onPlayerInBaseChanged += OnBaseChanged;
        Evaluate(_progress.PlayerLevel);
        StartRoutine(MoveToFirstBase());
    }

    protected override void WhenDisabled()
    {
        _progress?.OnPlayerLevelChanged -= OnLevelChanged;
        BrixGameStateProvider.onPlayerInPreBaseChanged -= OnBaseChanged;
        BrixGameStateProvider.onPlayerInBaseChanged -= OnBaseChanged;
        DataSetRegistry<HomeSpinMachine>.UnShareData(null, this);
    }

    void OnBaseChanged(bool isInBase)
    {
        if (isInBase) TryMoveToBase();
    }

    // A loaded game may begin at the base, before its platforms are ready.
    IEnumerator MoveToFirstBase()
    {
        while (!TryMoveToBase()) yield return Wait.Frame;
    }

    bool TryMoveToBase()
    {
        if (!GlobalDataSets.TryGetDataSet<DS_TerrainSectionsControl>(out var sections)) return false;
        var selected = GlobalDataSets.GetDataSet<IVar<string>>(SelectedBaseKey).Value;
        foreach (var section in sections.TerrainSections)
        {
            if (TerrainSectionGetter.KeyOf(section).Key != selected) continue;
            transform.Position = transform.Position with { Y = section.transform.Position.Y };
            return true;
        }
        return false;
    }

    void OnLevelChanged(int old, int level) => Evaluate(level);
    void Evaluate(int level) => _machine.SetActive(level >= _fromLevel);
}

/// <summary>A part of the base's menu that lies over the spin machine, so that it can be clicked.</summary>
public class HomeSpinMachineButton : Component
{
    [Authored] RectTransform _look;
    [Authored] Button _button;

    protected override void WhenEnabled() => _button.Clicked += Open;
    protected override void WhenDisabled() => _button.Clicked -= Open;

    protected override void WhenLateTicked()
    {
        var machine = DataSetRegistry<HomeSpinMachine>.TryGetGlobalData();
        var camera = Camera.Main;
        var isThere = machine is { IsThere: true } && camera is not null;
        if (_look.sceneObject.ActiveSelf != isThere) _look.sceneObject.SetActive(isThere);
        if (!isThere) return;

        var from = Screen.FromViewport(camera!.WorldToViewportPoint(machine!.LowerLeft).XY());
        var to = Screen.FromViewport(camera.WorldToViewportPoint(machine.UpperRight).XY());
        _look.Position = ((from + to) / 2).XYZ();
        _look.Size = (to - from) / _look.WorldScale.XY();
    }

    static void Open() => GlobalServices.GetService<ISpinPanelRequestProvider>().OpenSpinPanel();
}
