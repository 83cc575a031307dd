namespace Blastrix;

/// <summary>
/// Shows the unit's energy and the remaining cells at the top of the HUD. During a boost it shows that the energy is unlimited.
/// </summary>
public class State_InGameEnergyBar : AttributeHandleOwnerState
{
    const int Places = 5;

    [Authored, Resolved] DSGetter<DS_IToggleable> _toggleableDataset = new();
    [Authored, Resolved] DSGetter<IBoostContainer> _boostContainer = new();
    /// <summary>The selected skin.</summary>
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _skinKey = new();
    [Authored] List<SceneObject> _infiniteEnergy = [];
    [Authored] List<SceneObject> _finiteEnergy = [];
    /// <summary>Each child is a place for a cell; the first child of that is the cell itself.</summary>
    [Authored] Transform _cellsParent;
    [Authored] GenericKey _infiniteEnergyKey;
    [Authored] Progressor _progressor;
    [Authored] Label[] _cellCountTexts = [];
    DS_BlastrixSkinFuelHandler _fuelHandler = null!;
    BoostTypeData? _infiniteBoostData;

    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => true;

    protected override void OnGetData()
    {
        base.OnGetData();
        _fuelHandler = _skinKey.Value.GetDataSet<DS_BlastrixSkinFuelHandler>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _infiniteBoostData = _boostContainer.Required.GetBoostTypeDataByKey(_infiniteEnergyKey);
        if (_infiniteBoostData is { } boost)
        {
            boost.OnBoostActiveStateChanged += OnInfiniteBoostStateChanged;
            OnInfiniteBoostStateChanged(boost.ActiveBoosts.Count > 0);
        }
        _toggleableDataset.Required.onBeginOpening += OnBeginOpening;
        UntilExit(() => _toggleableDataset.Required.onBeginOpening -= OnBeginOpening);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_infiniteBoostData is { } boost) boost.OnBoostActiveStateChanged -= OnInfiniteBoostStateChanged;
    }

    protected override void OnAttributeChanged(IActor? actor, float oldValue, float newValue)
    {
        if (_toggleableDataset.Required.IsOpeningOrOpened) Refresh();
    }

    void OnBeginOpening(DS_IToggleable panel) => Refresh();

    void OnInfiniteBoostStateChanged(bool isActive)
    {
        foreach (var part in _infiniteEnergy) part.SetActive(isActive);
        foreach (var part in _finiteEnergy) part.SetActive(!isActive);
    }

    void Refresh()
    {
        SetCells();
        _progressor.SetValue(_attribute.Required.CurrentPercentage, animated: true);
    }

    void SetCells()
    {
        var cells = _fuelHandler.JokerFuelCellCount + _fuelHandler.ShellFuelCellCount;
        for (var i = 0; i < _cellsParent.ChildCount; i++) _cellsParent.GetChild(i).GetChild(0).sceneObject.SetActive(i < cells);
        foreach (var text in _cellCountTexts)
            if (cells <= Places) text.Write($"{cells}/5");
            else text.Write(cells); // there is no separate place for spare cells
    }
}
