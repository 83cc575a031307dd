namespace Blastrix;

/// <summary>Lets a tutorial point at a skin card's button.</summary>
public interface IBlastrixListDisplay
{
    Button SelectButton { get; }
}

/// <summary>The card of one skin: its model and bonuses, and the buttons that select or repair it.</summary>
public class Actor_BlastrixListDisplay : Actor, IBlastrixListDisplay
{
    /// <summary>How far a broken model is lowered.</summary>
    const float BrokenDrop = 10;

    [Authored] DSVarGetter<string> _selectedBlastrix = DSVarGetter<string>.SingleGlobal();
    [Authored] EventField<ChangeBlastrixRequest> _changeBlastrixRequest = new();
    [Authored] StateField _runningState = StateField.Optional();
    [Authored] SceneObject _blastrixNeedsFix;
    [Authored] SceneObject _blastrixUnselected;
    [Authored] SceneObject _blastrixSelected;
    [Authored] BlastrixRewardedBoostButton _fixButton;
    [Authored] Button _selectButton;
    [Authored] SceneObject _attributeBlueprint;
    [Authored] Transform _attributesSpawnPoint;
    [Authored] SceneObject _emptyAttributesDisplay;
    [Authored] Transform _modelDisplayParent;
    [Authored] Color _lockedColor = new(0.5f, 0.5f, 0.5f);
    readonly List<SceneObject> _attributeDisplays = [];
    RefVar<ItemKeyProvider> _itemKeyVariable = null!;
    DS_BlastrixSkinItem _blastrixSkinItem = null!;
    DS_UnlockedEquipments _unlockedEquipments = null!;
    IActor _modelInstance = null!;
    IBlastrixSkinUIModelController _modelController = null!;
    bool _isUnlocked = true;

    public Button SelectButton => _selectButton;
    ItemKeyProvider Skin => _itemKeyVariable.Value;
    bool NeedsFix => _isUnlocked && _blastrixSkinItem.FixRequired && !_unlockedEquipments.FixedBlastrixs.Contains(Skin.MinimizedKey);

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _itemKeyVariable = this.GetDataSet<RefVar<ItemKeyProvider>>();
        _runningState.InitializeIfNeedsInitialize(SOPool);
        this.ShareDataSet<IBlastrixListDisplay>(this);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _selectedBlastrix.Get(this);
        _selectButton.Clicked += Select;
        _changeBlastrixRequest.Register(this, OnChangeRequested);
        _fixButton.OnRewardedBoostFinished += OnFixFinished;
        _blastrixSkinItem = Skin.GetDataSet<DS_BlastrixSkinItem>();
        _unlockedEquipments = GlobalDataSets.GetDataSet<DS_UnlockedEquipments>();
        _isUnlocked = Skin.GetDataSet<DS_LockedItem>().IsUnlocked;

        SpawnBonuses();
        SpawnModel();
        EvaluateDisplay(_selectedBlastrix.Value == Skin.Key);
        _runningState.State.CheckoutEnter(this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _selectButton.Clicked -= Select;
        _changeBlastrixRequest.Unregister(this, OnChangeRequested);
        _fixButton.OnRewardedBoostFinished -= OnFixFinished;
        foreach (var row in _attributeDisplays) row.Destroy();
        _attributeDisplays.Clear();
        _runningState.State.CheckoutIf(this, false);
        if (!_modelInstance.IsAlive()) return;
        this.StopTransientUsedActor(_modelInstance);
        _modelInstance.sceneObject.Destroy();
    }

    void SpawnBonuses()
    {
        foreach (var bonus in _blastrixSkinItem.ExtraAttributes)
        {
            var row = Objects.Clone(_attributeBlueprint, _attributesSpawnPoint);
            row.GetComponent<AttributeModificationDisplay>()!.SetDisplay(bonus.TargetAttribute, bonus.Addition);
            row.transform.ResetLocalValues();
            _attributeDisplays.Add(row);
        }
        _emptyAttributesDisplay.SetActive(_attributeDisplays.Count == 0);
    }

    void SpawnModel()
    {
        var model = Objects.Clone(_blastrixSkinItem.UIModel!, _modelDisplayParent);
        model.transform.ResetLocalValues();
        ((RectTransform)model.transform).Fill();
        _modelInstance = this.StartTransientUsedActor(model.GetComponent<IActor>()!);
        _modelController = _modelInstance.GetDataSet<IBlastrixSkinUIModelController>();
        if (_isUnlocked) return;
        foreach (var image in _modelInstance.GetDataSet<DS_BlastrixSkinUIModel>().AllImages) image.Color *= _lockedColor;
    }

    void EvaluateDisplay(bool isSelected)
    {
        var isBroken = !isSelected && NeedsFix;
        _blastrixSelected.SetActive(isSelected);
        _blastrixUnselected.SetActive(!isSelected);
        _blastrixNeedsFix.SetActive(isBroken);
        var number = Key.Digit1 + transform.SiblingIndex;
        _selectButton.Key = _isUnlocked && !isBroken ? number : Key.None; // the repair button covers it
        _fixButton.Button.Key = isBroken ? number : Key.None;
        _modelController.IsFixRequired = isBroken;
        _modelController.Transform.LocalPosition = new(0, isBroken ? -BrokenDrop : 0, 0);
    }

    void Select()
    {
        if (!_isUnlocked) return;
        var request = new ChangeBlastrixRequest { RequestedSkinKey = Skin, TargetedActor = BRIXPlayerHelper_Blastrix.BlastrixActor! };
        _changeBlastrixRequest.Raise(this, request);
        request.StartChanging();
    }

    void OnChangeRequested(EventArgs args, ChangeBlastrixRequest request) => EvaluateDisplay(request.RequestedSkinKey == Skin);

    void OnFixFinished(bool success, bool isTicketUsed)
    {
        if (!success) return;
        _unlockedEquipments.AddFixedBlastrix(Skin.MinimizedKey);
        // The result can arrive after the page has closed. The repair still counts.
        if (!IsRunning) return;
        EvaluateDisplay(isSelected: false);
        Select();
    }
}
