namespace Blastrix;

/// <summary>
/// The panel for choosing a bomb: a click selects one and closes the panel, and so does a click beside it, with either button. Each kind
/// has a fixed place and number. The digit keys press them: alone for the first row, with Shift for the second and with Control for the
/// third. Bombs that cannot be used at the moment stay in their place, with a note.
/// </summary>
public class State_BombsInventory : MonoStateComponent
{
    const float NoteScaleTime = 0.2f, NoteTime = 2;
    const int Columns = 9;
    const float KeysWidth = 340;

    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored, Resolved] DSGetter<IInGameInputProvider> _input = DSGetter<IInGameInputProvider>.SingleGlobal();
    [Authored] EventField<IActor> _bombDisplaySelected = new();
    [Authored] Transform _notAllowedPopup;
    [Authored] SceneObject _displayBlueprint;
    [Authored] SceneObject _dummyDisplayBlueprint;
    [Authored] GenericKey _inventoryPanel;
    /// <summary>All kinds, in display order.</summary>
    [Authored] ItemRepresentationList _bombs;
    /// <summary>The minimum number of places. Further rows appear with their first bomb.</summary>
    [Authored] int _minSpawnCount = 2 * Columns;
    /// <summary>Grows one row at a time.</summary>
    [Authored] RectTransform _frame;
    [Authored] float _rowHeight;
    /// <summary>One for each row; shows the keys for its bombs.</summary>
    [Authored] SceneObject[] _rowKeys = [];
    /// <summary>The name of the bomb under the mouse, or else of the selected one.</summary>
    [Authored] Label _name, _number;
    readonly List<SceneObject> _dummyDisplays = [];
    readonly List<(ItemKeyProvider Bomb, int Place, Button Button)> _cards = [];
    float _height;
    ItemKeyProvider? _named;

    DS_ItemDisplays Displays => _itemDisplays.Required;
    static DS_Blastrix Unit => BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_height == 0) _height = _frame.SizeDelta.Y;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_bombDisplaySelected, OnDisplaySelected);
        var blockers = _input.Required.InputBlockers;
        blockers.Add(this);
        UntilExit(() => blockers.Remove(this));
        _notAllowedPopup.sceneObject.SetActive(false);
        Spawn();
        _named = null;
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

    /// <summary>Returns all kinds in their places. Temporary bombs come after them.</summary>
    public static List<ItemKeyProvider> PlacesOf(ItemRepresentationList bombs, DS_Blastrix unit)
    {
        bombs.InitializeDictionaries();
        List<ItemKeyProvider> places = [.. bombs.KeyDictionary.Values];
        // All default bombs share the first place.
        places[0] = unit.DefaultBomb!;
        places.AddRange(unit.SelectedBombKeys.Where(bomb => bomb.IsAlive() && !places.Contains(bomb)));
        return places;
    }

    void Spawn()
    {
        var places = PlacesOf(_bombs, Unit);
        var count = Math.Max(_minSpawnCount, places.FindLastIndex(IsKnown) + 1);
        var rows = (count + Columns - 1) / Columns;
        for (var i = 0; i < rows * Columns; i++)
            if (places.ElementAtOrDefault(i) is { } bomb && IsKnown(bomb)) AddCard(bomb, i);
            else _dummyDisplays.Add(Place(_dummyDisplayBlueprint, i));
        _frame.SizeDelta = _frame.SizeDelta with { Y = _height + (rows - _minSpawnCount / Columns) * _rowHeight };
        var hasRoomBeside = _frame.ParentRect!.Size.X >= _frame.Size.X + 2 * KeysWidth;
        foreach (var (row, keys) in _rowKeys.Index()) keys.SetActive(row < rows && hasRoomBeside);
    }

    static bool HasAny(ItemKeyProvider bomb) => bomb.GetCountInDefaultInventory() > 0
        || !bomb.GetDataSet<DS_BlastrixUsableItem>().ConsumeOnUse;
    static bool IsCarried(ItemKeyProvider bomb) => Unit.SelectedBombKeys.Contains(bomb);
    /// <summary>A bomb that is used up keeps its icon.</summary>
    static bool IsKnown(ItemKeyProvider bomb) => IsCarried(bomb) || bomb.TryGetDataSet<DS_LockedItem>(out var locked) && locked.IsUnlocked;

    void AddCard(ItemKeyProvider bomb, int place)
    {
        var display = Place(_displayBlueprint, place).GetComponent<Actor>()!;
        display.InitializeIfNot();
        display.GetDataSet<IVar<ItemKeyProvider>>().Value = bomb;
        var button = display.GetComponent<Button>()!;
        button.IsInteractable = IsCarried(bomb) && (bomb == Unit.DefaultBomb || HasAny(bomb));
        display.transform.Find("Selected")!.sceneObject.SetActive(bomb == Unit.SelectedBombKey);
        _cards.Add((bomb, place, button));
        Displays.AddActor(display);
        display.UserActor = Actor;
        display.BeginIfNot();
    }

    SceneObject Place(SceneObject blueprint, int place)
    {
        var display = Objects.Clone(blueprint);
        display.transform.SetParent(Displays.Container);
        (display.transform.LocalPosition, display.transform.LocalRotation, display.transform.LocalScale) =
            (Vector3.Zero, Quaternion.Identity, Vector3.One);
        display.transform.Find("Number/Text")!.GetComponent<Label>()!.Text = $"{place + 1}";
        return display;
    }

    void Follow()
    {
        if (IsPressedBeside())
        {
            Close();
            return;
        }
        var row = IsHeld(Key.LeftControl, Key.RightControl) ? 2 : IsHeld(Key.LeftShift, Key.RightShift) ? 1 : 0;
        var named = Unit.SelectedBombKey;
        foreach (var (bomb, place, button) in _cards)
        {
            button.Key = place / Columns == row ? Key.Digit1 + place % Columns : Key.None;
            if (button.IsHovered || button == FocusRequestProvider.FocusedButton) named = bomb;
            if (button is { Key: not Key.None, IsInteractable: false } && Keyboard.WasPressed(button.Key))
                ShowNote($"No {bomb.GetItemName()} left");
        }
        if (named == _named) return;
        _named = named;
        _name.Text = named.GetItemName();
        _number.Text = $"{_cards.Find(card => card.Bomb == named).Place + 1}";
    }

    static bool IsPressedBeside() => (Mouse.WasPressed() || Mouse.WasPressed(MouseButton.Right))
        && Pointers.HitTest(Mouse.Position)?.GetComponentInParent<PlayArea>() is not null;

    void Close() => ToggleableRequestProvider.OpenPreviousOfGivenToggleable(_inventoryPanel);

    static bool IsHeld(Key left, Key right) => Keyboard.IsHeld(left) || Keyboard.IsHeld(right);

    void OnDisplaySelected(EventArgs args, IActor display)
    {
        var bomb = display.GetDataSet<IVar<ItemKeyProvider>>().Value;
        FindFlights.RevealAll(bomb); // this panel counts them all, and the player relies on that
        if (!Unit.TrySetSelectedBombKey(bomb))
        {
            ShowNote("Not here!");
            return;
        }
        _notAllowedPopup.sceneObject.SetActive(false);
        PlayerBombBlastrixUtility.StopAutoFireWith(bomb);
        Close();
    }

    void ShowNote(string text)
    {
        var note = _notAllowedPopup;
        Tweens.Kill(note);
        note.sceneObject.SetActive(true);
        note.GetComponentInChildren<Label>()!.Text = text;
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
    /// <summary>Who presses a digit twice does so within this time.</summary>
    const float SecondDigitSeconds = 1;

    [Authored] DSGetter<DS_Blastrix> _playerBombDataset = new();
    [Authored] DSGetter<INumericAttribute> _powerAttribute = new();
    [Authored] SceneObject _notification;
    [Authored] GenericKey _toggledPanel;
    [Authored] Button _button;
    IBlastrixBombBlueprintController _supply = null!;
    float _shownAt;

    DS_Blastrix Unit => _playerBombDataset.Required;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _playerBombDataset.GetDataSet(Actor);
        _powerAttribute.GetDataSet(Actor);
        _notification.SetActive(false);
        _button.sceneObject.SetActive(GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage != InitialTutorialStage.MoveAndDig);
        _button.Clicked += OnClicked;
        _supply = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixBombBlueprintController>();
        Unit.onBlastrixUsedUsableItem += OnBombUsed;
        Unit.onSelectedBombKeyChanged += OnSelectedBombChanged;
        Pointers.Unanswered += OnKeyUnanswered;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        Pointers.Unanswered -= OnKeyUnanswered;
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

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        _shownAt = Clock.RealNow;
    }

    // The digits choose bombs only while the bag is open. So a player who has forgotten that gets to see it, unless it has just closed.
    void OnKeyUnanswered(Key key)
    {
        if (key is < Key.Digit1 or > Key.Digit9 || !_button.CanInteract || PlayArea.IsCovered) return;
        if (Clock.RealNow < _shownAt + SecondDigitSeconds) return;
        if (Objects.FindFirst<Toggleable_BlastrixAbilitySelection>()?.HasAbility(key) != true) _button.Click();
    }

    void OnClicked()
    {
        // A bomb without an item, such as an ability's, has to end first.
        if (Unit.ActiveUsableInstance is { } bomb && !bomb.TryGetDataSet<IVar<ItemKeyProvider>>(out _)) return;
        ToggleableRequestProvider.Toggle(_toggledPanel);
    }
}
