namespace Blastrix;

/// <summary>
/// The fold-out panel of abilities. The game slows down while it is open. The keys of its buttons also work while it is closed. If only one
/// of the abilities is allowed, its button replaces the fold-out button and also reacts to its key.
/// </summary>
public class Toggleable_BlastrixAbilitySelection : QAToggleableActor
{
    const float SlowTimeScale = 0.2f, SecondsUntilClose = 10;
    static readonly Wait CheckInterval = Wait.Seconds(0.1f);

    [Authored] DSGetter<IAbilityUserService> _abilityUser = new();
    [Authored] Button _toggleButton;
    [Authored] Canvas _canvas;
    /// <summary>
    /// The fold-out button's layout element. It is ignored while there is nothing to select, so that the next ability moves up.
    /// </summary>
    [Authored] LayoutElement? _place;
    /// <summary>Enabled while no ability can be used.</summary>
    [Authored] WidgetEffect[] _abilityUsageForbidden = [];
    [Authored] SceneObject _foldoutButton;
    /// <summary>In display order. If empty, the buttons below the toggled object are used.</summary>
    [Authored] Actor_BlastrixAbilityDisplay[] _blastrixAbilities = [];
    /// <summary>One for each button, enabled while its ability is locked.</summary>
    [Authored] WidgetEffect[] _blastrixAbilityLines = [];
    /// <summary>The margin around the panel in which a press does not close it.</summary>
    [Authored] Vector2 _emptyInputCloseExpand;
    [Authored] EventField<string> _textNotificationEvent = new();
    readonly Dictionary<ItemKeyProvider, AbilityDisplay> _abilityDisplays = [];
    IInGameInputProvider _inGameInputProvider = null!;
    Routine? _routine, _checkRoutine;
    AbilityDisplay? _lifted;

    public static ItemRepresentationList PanelIncludedAbilities => DS_PlayerAbilityLogic.GlobalSingle.AbilitiesSelectionPanel;

    RectTransform Sheet => (RectTransform)_toggleableData.ToggledObject!.transform;
    static IEnumerable<DS_LockedItem> Locks =>
        PanelIncludedAbilities.KeyDictionary.Values.Select(ability => ability.GetDataSet<DS_LockedItem>());

    protected override void OnInitialize()
    {
        base.OnInitialize();
        if (_blastrixAbilities.Length == 0)
            _blastrixAbilities = [.. Sheet.GetComponentsInChildren<Actor_BlastrixAbilityDisplay>(includeInactive: true)];
        foreach (var button in _blastrixAbilities)
        {
            button.UserActor = this;
            button.InitializeIfNot();
            button.OnAbilityUsed += OnAbilityUsed;
        }
        _inGameInputProvider = GlobalDataSets.GetDataSet<IInGameInputProvider>();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _abilityUser.GetDataSet(this);
        PanelIncludedAbilities.InitializeDictionaries();
        ShowUnlocked();
        foreach (var locked in Locks.Where(locked => !locked.IsUnlocked)) locked.Lock!.OnCompletedFirstTime += OnUnlocked;
        _toggleableData.onBeginOpening += OnBeginOpening;
        _toggleableData.onBeginClosing += OnBeginClosing;
        _toggleButton.Clicked += OnToggleButton;
        StartChecking();
    }

    protected override void OnStop()
    {
        // The actor no longer counts as running, so CloseIfNot would do nothing and the game would stay slow.
        if (_toggleableData.IsOpeningOrOpened) OnBeginClosing(_toggleableData);
        _toggleableData.CheckoutClosingFinished();
        Lift(null);
        if (!IsApplicationQuit)
            foreach (var locked in Locks) locked.Lock?.OnCompletedFirstTime -= OnUnlocked;
        _toggleableData.onBeginOpening -= OnBeginOpening;
        _toggleableData.onBeginClosing -= OnBeginClosing;
        _toggleButton.Clicked -= OnToggleButton;
        StopAllRoutines();
        base.OnStop();
    }

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        if (IsRunning) StartChecking();
    }

    // If the HUD is hidden, restore the game's speed and the unit's input.
    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        if (IsRunning) _toggleableData.CloseIfNot(default);
    }

    protected override void WhenTicked()
    {
        base.WhenTicked();
        if (!IsRunning || _lifted is not null || !_toggleableData.IsClosed) return;
        foreach (var button in _blastrixAbilities)
        {
            if (!button.sceneObject.ActiveSelf || !Keyboard.WasPressed(button.SkillButton.Key) || !IsInFront) continue;
            UseWhileClosed(button);
            return;
        }
    }

    void UseWhileClosed(Actor_BlastrixAbilityDisplay button)
    {
        if (_abilityUser.Data?.CanUseAbility(button.AbilityKey) != true)
        {
            _textNotificationEvent.Raise(this, "Not yet");
            return;
        }
        button.BeginIfNot();
        button.SkillButton.Click();
        button.StopIfNot();
    }

    bool IsInFront =>
        Pointers.HitTest(OnScreen.CenterOf(_toggleButton.transform)) is { } hit && hit.transform.IsChildOf(_toggleButton.transform);

    void OnUnlocked(string key) => ShowUnlocked();

    void ShowUnlocked()
    {
        Lift(null);
        foreach (var button in _blastrixAbilities)
        {
            var key = button.AbilityKey;
            var isShown = key.GetDataSet<DS_LockedItem>().IsUnlocked || !key.GetDataSet<DS_AbilityItem>().VisibleOnlyIfUnlocked;
            button.sceneObject.SetActive(isShown);
            if (isShown) _abilityDisplays.TryAdd(key, new(button));
        }
        _canvas.enabled = _toggleButton.IsInteractable = Locks.Any(locked => locked.IsUnlocked);
        _place?.IsIgnored = !_canvas.enabled;
    }

    void OnToggleButton()
    {
        if (_toggleableData.IsOpeningOrOpened) _toggleableData.CloseIfNot(default);
        else _toggleableData.OpenIfNot(default);
    }

    void OnAbilityUsed(IActor button) => _toggleableData.CloseIfNot(default);

    void OnBeginOpening(DS_IToggleable panel)
    {
        Lift(null);
        ShowName(false);
        StopRoutine(_routine);
        _routine = StartRoutine(PanelBeginOpeningRoutine());
        foreach (var (index, button) in _blastrixAbilities.Index())
        {
            if (button.sceneObject.ActiveSelf) button.BeginIfNot();
            _blastrixAbilityLines.ElementAtOrDefault(index)?.enabled = !button.AbilityKey.GetDataSet<DS_LockedItem>().IsUnlocked;
        }
        if (!_inGameInputProvider.InputBlockers.Contains(this)) _inGameInputProvider.InputBlockers.Add(this);
    }

    void OnBeginClosing(DS_IToggleable panel)
    {
        _inGameInputProvider.InputBlockers.Remove(this);
        foreach (var button in _blastrixAbilities) button.StopIfNot();
        StopRoutine(_routine);
        TimeScaleRequests.Release(this);
        ShowName(true);
    }

    // The panel opens where the button's name is shown.
    void ShowName(bool isShown) => _toggleButton.GetComponent<PointerName>()?.enabled = isShown;

    IEnumerator PanelBeginOpeningRoutine()
    {
        // The scale drops by 1 per real second. The time until closing counts from the end of that.
        var scale = MathF.Max(Clock.Scale, SlowTimeScale);
        for (var timeLeft = SecondsUntilClose; timeLeft > 0 && !IsPressedOutside();)
        {
            if (scale <= SlowTimeScale) timeLeft -= Clock.RealDelta;
            scale = MathF.Max(SlowTimeScale, scale - Clock.RealDelta);
            TimeScaleRequests.Set(this, scale);
            yield return Wait.Frame;
        }
        _toggleableData.CloseIfNot(default);
    }

    bool IsPressedOutside()
    {
        if (!_toggleableData.IsOpened) return false;
        if (!KeyFinger.WasPressed && !IsMousePressedOutside()) return Keyboard.WasPressed(Key.Escape);
        // The input was blocked when the keys or the mouse were pressed, but they are meant for the unit.
        Touches.SteerAgain();
        return true;
    }

    // Ignore the fold-out button: it closes the panel itself, and its click would open the panel again.
    bool IsMousePressedOutside() => Mouse.WasPressed()
        && !IsMouseOver(Sheet, _emptyInputCloseExpand) && !IsMouseOver((RectTransform)_toggleButton.transform, default);

    static bool IsMouseOver(RectTransform area, Vector2 expansion)
    {
        ScreenPoints.TryToLocal(area, Mouse.Position, null, out var point);
        var (distance, reach) = (Vector2.Abs(point - area.Rect.Center), (area.Rect.Size + expansion) / 2);
        return distance.X <= reach.X && distance.Y <= reach.Y;
    }

    void StartChecking()
    {
        StopRoutine(_checkRoutine);
        if (IsActiveAndEnabled) _checkRoutine = StartRoutine(AbilityForbiddenCheck());
    }

    IEnumerator AbilityForbiddenCheck()
    {
        var zones = GlobalDataSets.GetOrAddDataset<DS_AbilityForbiddenZones>();
        while (_abilityUser.Data is { } user && user.Actor.IsAlive())
        {
            var position = user.Actor.MovementTransform.Position.XY();
            var (isAnyUsable, allowedCount, allowed) = (false, 0, default(AbilityDisplay));
            if (zones.IsCapableOfUsingAnyAbility(position))
            {
                foreach (var (key, display) in _abilityDisplays)
                {
                    isAnyUsable |= user.CanUseAbility(key);
                    if (zones.IsCapableOfUsingAbility(position, key)) (allowedCount, allowed) = (allowedCount + 1, display);
                }
                if (_toggleableData.IsClosed) Lift(allowedCount == 1 ? allowed : null);
            }
            foreach (var effect in _abilityUsageForbidden) effect.enabled = !isAnyUsable;
            yield return CheckInterval;
        }
    }

    /// <summary>Moves the button to the place of the fold-out button, and the previous one back into the panel.</summary>
    void Lift(AbilityDisplay? display)
    {
        if (display == _lifted || IsBeingDestroyed) return;
        _lifted?.PutBack(Sheet);
        _lifted = display;
        _foldoutButton.SetActive(display is null);
        display?.Lift(_canvas.transform, _toggleButton.Key);
    }

    /// <summary>A button, and its place in the panel.</summary>
    sealed class AbilityDisplay(Actor_BlastrixAbilityDisplay button)
    {
        readonly RectTransform _rect = (RectTransform)button.transform;
        (Vector2 Position, Vector2 AnchorMin, Vector2 AnchorMax, int Index) _initial;

        public void Lift(Transform canvas, Key key)
        {
            _initial = (_rect.AnchoredPosition, _rect.AnchorMin, _rect.AnchorMax, _rect.SiblingIndex);
            _rect.SetParent(canvas, keepWorldPose: false);
            (_rect.LocalScale, _rect.AnchorMin, _rect.AnchorMax) = (Vector3.One, new(0.5f), new(0.5f));
            _rect.AnchoredPosition = default;
            button.SkillButton.OtherKey = key; // it still shows its own one, which the game's texts name
            button.BeginIfNot();
        }

        public void PutBack(Transform sheet)
        {
            button.StopIfNot();
            _rect.SetParent(sheet, keepWorldPose: false);
            (_rect.AnchorMin, _rect.AnchorMax, _rect.SiblingIndex) = (_initial.AnchorMin, _initial.AnchorMax, _initial.Index);
            _rect.AnchoredPosition = _initial.Position;
            button.SkillButton.OtherKey = Key.None;
        }
    }
}
