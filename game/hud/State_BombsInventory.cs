namespace Blastrix;

/// <summary>
/// The panel for choosing a bomb. It lists the bombs that the unit carries. The digit keys choose too: alone in the first row, with Shift
/// in the second and with Control in the third.
/// </summary>
public class State_BombsInventory : MonoStateComponent
{
    const float NoteScaleTime = 0.2f, NoteTime = 2;
    const int Columns = 10;
    static readonly string[] _rowKeys = ["", "Shift ", "Ctrl "];

    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored] EventField<IActor> _bombDisplaySelected = new();
    [Authored] Transform _notAllowedPopup;
    [Authored] SceneObject _displayBlueprint;
    [Authored] SceneObject _dummyDisplayBlueprint;
    [Authored] GenericKey _inventoryPanel;
    /// <summary>The minimum number of slots.</summary>
    [Authored] int _minSpawnCount = Columns;
    /// <summary>The name of the bomb under the mouse, or else of the selected one.</summary>
    [Authored] Label _name;
    readonly List<SceneObject> _dummyDisplays = [];
    readonly List<(ItemKeyProvider Bomb, Button Button)> _cards = [];

    DS_ItemDisplays Displays => _itemDisplays.Required;
    static DS_Blastrix Unit => BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_bombDisplaySelected, OnDisplaySelected);
        _notAllowedPopup.sceneObject.SetActive(false);
        foreach (var bomb in Unit.SelectedBombKeys)
            if (bomb.IsAlive()) AddCard(bomb);
        while (_cards.Count + _dummyDisplays.Count < _minSpawnCount) _dummyDisplays.Add(Place(_dummyDisplayBlueprint));
        Follow();
        RegisterUpdate(UpdateMode.Update, Follow);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Displays.Clear(alsoStopActors: true, alsoDestroyActors: true);
        foreach (var dummy in _dummyDisplays) Objects.Destroy(dummy);
        _dummyDisplays.Clear();
        _cards.Clear();
        Tweens.Kill(_notAllowedPopup);
        _notAllowedPopup.sceneObject.SetActive(false);
    }

    void AddCard(ItemKeyProvider bomb)
    {
        var display = Place(_displayBlueprint).GetComponent<Actor>()!;
        display.InitializeIfNot();
        display.GetDataSet<IVar<ItemKeyProvider>>().Value = bomb;
        display.transform.Find("Selected")!.sceneObject.SetActive(bomb == Unit.SelectedBombKey);
        var row = _cards.Count / Columns;
        _cards.Add((bomb, display.GetComponent<Button>()!));
        display.transform.Find("Number/Text")!.GetComponent<Label>()!.Text = $"{_rowKeys.ElementAtOrDefault(row)}{_cards.Count % Columns}";
        Displays.AddActor(display);
        display.UserActor = Actor;
        display.BeginIfNot();
    }

    SceneObject Place(SceneObject blueprint)
    {
        var display = Objects.Clone(blueprint);
        display.transform.SetParent(Displays.Container);
        display.transform.ResetLocalValues();
        return display;
    }

    void Follow()
    {
        var row = IsHeld(Key.LeftControl, Key.RightControl) ? 2 : IsHeld(Key.LeftShift, Key.RightShift) ? 1 : 0;
        var named = Unit.SelectedBombKey;
        for (var i = 0; i < _cards.Count; i++)
        {
            var (bomb, button) = _cards[i];
            button.Key = i / Columns == row ? Key.Digit0 + (i + 1) % Columns : Key.None;
            if (button.IsHovered || button == FocusRequestProvider.FocusedButton) named = bomb;
        }
        _name.Text = named.GetItemName();
    }

    static bool IsHeld(Key left, Key right) => Keyboard.IsHeld(left) || Keyboard.IsHeld(right);

    void OnDisplaySelected(EventArgs args, IActor display)
    {
        var bomb = display.GetDataSet<IVar<ItemKeyProvider>>().Value;
        if (!Unit.TrySetSelectedBombKey(bomb))
        {
            ShowNotAllowed();
            return;
        }
        PlayerBombBlastrixUtility.StopAutoFireWith(bomb);
        ToggleableRequestProvider.OpenPreviousOfGivenToggleable(_inventoryPanel);
        _notAllowedPopup.sceneObject.SetActive(false);
    }

    void ShowNotAllowed()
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
/// The button that opens the bomb panel. It is highlighted when the selected bomb has run out and another one is left that can still dig at
/// this depth.
/// </summary>
public class ACM_InGameInventoryButton : ActorBehaviour
{
    [Authored] DSGetter<DS_Blastrix> _playerBombDataset = new();
    [Authored] DSGetter<INumericAttribute> _powerAttribute = new();
    [Authored] SceneObject _notification;
    [Authored] GenericKey _toggledPanel;
    [Authored] Button _button;
    IBlastrixBombBlueprintController _supply = null!;

    DS_Blastrix Unit => _playerBombDataset.Required;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _playerBombDataset.GetDataSet(Actor);
        _powerAttribute.GetDataSet(Actor);
        _notification.SetActive(false);
        _button.Clicked += OnClicked;
        _supply = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixBombBlueprintController>();
        Unit.onBlastrixUsedUsableItem += OnBombUsed;
        Unit.onSelectedBombKeyChanged += OnSelectedBombChanged;
        // Last, because it stops this behaviour.
        _button.sceneObject.SetActive(GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage != InitialTutorialStage.MoveAndDig);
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
        if (use.UsedBombItemKeyProvider is not { } used || _supply.HasAnother(used)) return;
        var pressure = DS_MapLoad.GlobalSingle.ActiveMapItem!.PressureCurve.Evaluate(BRIXPlayerHelper_Blastrix.Depth);
        if (pressure > _powerAttribute.Required.Current) return;
        foreach (var bomb in Unit.SelectedBombKeys)
            if (_supply.HasAnother(bomb)) _notification.SetActive(true);
    }

    void OnSelectedBombChanged(IDataSetContext? unit, ItemKeyProvider? old, ItemKeyProvider? now)
    {
        if (now is not null && _supply.HasAnother(now)) _notification.SetActive(false);
    }

    void OnClicked()
    {
        // A bomb without an item, such as an ability's, has to end first.
        if (Unit.ActiveUsableInstance is { } bomb && !bomb.TryGetDataSet<IVar<ItemKeyProvider>>(out _)) return;
        ToggleableRequestProvider.Toggle(_toggledPanel);
    }
}
