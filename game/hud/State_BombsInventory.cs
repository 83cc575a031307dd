namespace Blastrix;

/// <summary>
/// The bombs that the unit carries, to choose from: a tap selects one and leads back to the run. What can't be used where the
/// unit is stays where it is, and a note says so.
/// </summary>
public class State_BombsInventory : MonoStateComponent
{
    const float NoteScaleTime = 0.2f, NoteTime = 2;
    static readonly Key[] CardKeys =
        [Key.Digit1, Key.Digit2, Key.Digit3, Key.Digit4, Key.Digit5, Key.Digit6, Key.Digit7, Key.Digit8, Key.Digit9, Key.Digit0];

    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored] EventField<IActor> _bombDisplaySelected = new();
    [Authored] Transform _notAllowedPopup;
    [Authored] SceneObject _displayBlueprint;
    [Authored] SceneObject _dummyDisplayBlueprint;
    [Authored] GenericKey _inventoryPanel;
    /// <summary>As many places there are at least.</summary>
    [Authored] int _minSpawnCount = 10;
    readonly List<SceneObject> _dummyDisplays = [];

    DS_ItemDisplays Displays => _itemDisplays.Required;
    static DS_Blastrix Unit => BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_bombDisplaySelected, OnDisplaySelected);
        _notAllowedPopup.sceneObject.SetActive(false);
        Spawn();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Displays.Clear(alsoStopActors: true, alsoDestroyActors: true);
        foreach (var dummy in _dummyDisplays) Objects.Destroy(dummy);
        _dummyDisplays.Clear();
        Tweens.Kill(_notAllowedPopup);
        _notAllowedPopup.sceneObject.SetActive(false);
    }

    void Spawn()
    {
        foreach (var bomb in Unit.SelectedBombKeys)
        {
            if (!bomb.IsAlive()) continue;
            var display = Place(_displayBlueprint).GetComponent<Actor>()!;
            display.InitializeIfNot();
            display.GetDataSet<IVar<ItemKeyProvider>>().Value = bomb;
            display.GetComponent<Button>()?.Key = CardKeys.ElementAtOrDefault(Displays.DisplayOrder.Count);
            Displays.AddActor(display);
            display.UserActor = Actor;
            display.BeginIfNot();
        }
        for (var i = Displays.DisplayOrder.Count; i < _minSpawnCount; i++) _dummyDisplays.Add(Place(_dummyDisplayBlueprint));
    }

    SceneObject Place(SceneObject blueprint)
    {
        var display = Objects.Clone(blueprint);
        display.transform.SetParent(Displays.Container);
        (display.transform.LocalPosition, display.transform.LocalRotation, display.transform.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        return display;
    }

    void OnDisplaySelected(EventArgs args, IActor display)
    {
        var bomb = display.GetDataSet<IVar<ItemKeyProvider>>().Value;
        if (!Unit.TrySetSelectedBombKey(bomb))
        {
            ShowNote();
            return;
        }
        _notAllowedPopup.sceneObject.SetActive(false);
        PlayerBombBlastrixUtility.StopAutoFireWith(bomb);
        ToggleableRequestProvider.OpenPreviousOfGivenToggleable(_inventoryPanel);
    }

    void ShowNote()
    {
        var note = _notAllowedPopup;
        Tweens.Kill(note);
        note.sceneObject.SetActive(true);
        note.LocalScale = Vector3.Zero;
        note.ScaleTo(1, NoteScaleTime).Eased(Ease.OutBack).Then(() =>
            note.ScaleTo(0, NoteScaleTime).Delayed(NoteTime).Eased(Ease.InBack).Then(() => note.sceneObject.SetActive(false)));
    }
}

/// <summary>
/// The button that opens the bombs. It calls when the one in use has run out while another kind is left that could still dig
/// this deep.
/// </summary>
public class ACM_InGameInventoryButton : ActorBehaviour
{
    [Authored] DSGetter<DS_Blastrix> _playerBombDataset = new();
    [Authored] DSGetter<INumericAttribute> _powerAttribute = new();
    [Authored] SceneObject _notification;
    [Authored] GenericKey _toggledPanel;
    [Authored] Button _button;
    IInventory _inventory = null!;

    DS_Blastrix Unit => _playerBombDataset.Required;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _playerBombDataset.GetDataSet(Actor);
        _powerAttribute.GetDataSet(Actor);
        _notification.SetActive(false);
        _button.sceneObject.SetActive(GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage != InitialTutorialStage.MoveAndDig);
        _button.Clicked += OnClicked;
        _inventory = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IInventory>();
        Unit.onBlastrixUsedUsableItem += OnBombUsed;
        Unit.onSelectedBombKeyChanged += OnSelectedBombChanged;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _button.Clicked -= OnClicked;
        Unit.onBlastrixUsedUsableItem -= OnBombUsed;
        Unit.onSelectedBombKeyChanged -= OnSelectedBombChanged;
    }

    void OnBombUsed(BlastrixUseBombRequestArgs use)
    {
        if (use.UsedBombItemKeyProvider is not { } used || _inventory.GetItemCount(used) != 0) return;
        var pressure = DS_MapLoad.GlobalSingle.ActiveMapItem!.PressureCurve.Evaluate(BRIXPlayerHelper_Blastrix.Depth);
        if (pressure > _powerAttribute.Required.Current || !used.GetDataSet<DS_BlastrixUsableItem>().ConsumeOnUse) return;
        foreach (var bomb in Unit.SelectedBombKeys)
            if (_inventory.GetItemCount(bomb) >= 1) _notification.SetActive(true);
    }

    void OnSelectedBombChanged(IDataSetContext? unit, ItemKeyProvider? old, ItemKeyProvider? now)
    {
        if (now is not null && _inventory.GetItemCount(now) != 0) _notification.SetActive(false);
    }

    void OnClicked()
    {
        // A bomb that is no item, such as an ability, has to end first.
        if (Unit.ActiveUsableInstance is { } bomb && !bomb.TryGetDataSet<IVar<ItemKeyProvider>>(out _)) return;
        ToggleableRequestProvider.Toggle(_toggledPanel);
    }
}
