namespace Blastrix;

/// <summary>The unit's energy in the upper strip, with the cells that are left. Under a boost it shows that there is no end of it.</summary>
public class State_InGameEnergyBar : AttributeHandleOwnerState
{
    [Authored, Resolved] DSGetter<DS_IToggleable> _toggleableDataset = new();
    [Authored, Resolved] DSGetter<IBoostContainer> _boostContainer = new();
    /// <summary>The skin that the player has chosen.</summary>
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _skinKey = new();
    [Authored] List<SceneObject> _infiniteEnergy = [];
    [Authored] List<SceneObject> _finiteEnergy = [];
    /// <summary>Each child is the place of a cell, and its first child the cell.</summary>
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
        foreach (var text in _cellCountTexts) text.Write($"{cells}/5");
    }
}
