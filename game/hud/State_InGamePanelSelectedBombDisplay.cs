namespace Blastrix;

/// <summary>
/// The bomb button. A click switches to the next fire mode. It shows the current mode, and is grey while the selected bomb cannot be fired.
/// </summary>
public class State_InGamePanelSelectedBombDisplay : MonoStateComponent
{
    static readonly Wait _betweenChecks = Wait.Seconds(1);
    /// <summary>A bomb is often chosen in the bag, which closes this panel.</summary>
    static readonly Wait _untilOpened = Wait.Seconds(0.3f);

    [Authored, Resolved] DSVarGetter<Button> _button = new();
    [Authored] List<WidgetEffect> _explosionForbiddenEffects = [];
    [Authored] WidgetEffect _bgImageUIEffect;
    [Authored] SceneObject _autoExplosionEnabled;
    /// <summary>Shown instead while the auto mode waits at an obstacle that bombs cannot break, or until the unit has landed.</summary>
    [Authored] SceneObject _autoExplosionHeld;
    [Authored] SceneObject _manualExplosionEnabled;
    [Authored] SceneObject _explosionDisabledEnabled;
    [Authored] List<SimplePlaySoundSettings> _autoExplosionEnabledSFX = [];
    [Authored] List<SimplePlaySoundSettings> _manualExplosionEnabledSFX = [];
    [Authored] List<SimplePlaySoundSettings> _explosionDisabledEnabledSFX = [];
    [Authored] EventField<string> _textNotificationEvent = new();
    DS_Blastrix _blastrix = null!;
    DS_PlayerBlastrix _playerBlastrix = null!;
    Transform _blastrixTransform = null!;
    DS_BlastrixUsageModificationZones _usageModificationZones = null!;
    DS_BlastrixGARemoteConfig _blastrixGARemoteConfig = null!;
    IBlastrixMovementController _movementController = null!;
    /// <summary>The settings of the selected bomb.</summary>
    DS_BlastrixUsableItem? _selectedUsableItem;
    bool _isForbiddenZonesAllows;
    /// <summary>The special bomb for which the player has been told that the automatic mode rests.</summary>
    ItemKeyProvider? _explainedBomb;
    /// <summary>Once is enough, also in later runs.</summary>
    static bool _hasToldThatAutoRests;

    static State_InGamePanelSelectedBombDisplay() => Statics.OnReset(() => _hasToldThatAutoRests = false);

    bool IsAllowed => _isForbiddenZonesAllows && _blastrix.ExplosionBlockers.Count == 0;

    protected override void OnGetData()
    {
        base.OnGetData();
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        _blastrix = unit.GetDataSet<DS_Blastrix>();
        _playerBlastrix = unit.GetDataSet<DS_PlayerBlastrix>();
        _blastrixTransform = unit.MovementTransform;
        _movementController = unit.GetDataSet<IBlastrixMovementController>();
        _usageModificationZones = GlobalDataSets.GetOrAddDataset<DS_BlastrixUsageModificationZones>();
        _blastrixGARemoteConfig = GlobalDataSets.GetOrAddDataset<DS_BlastrixGARemoteConfig>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        UpdateForbidden(); // during a dialogue the HUD is hidden, and the bombs may have been unblocked in the meantime
        StartRoutine(ContinuousCheck());
        _blastrix.ExplosionBlockers.onChange += OnExplosionBlockersChanged;
        UntilExit(() => _blastrix.ExplosionBlockers.onChange -= OnExplosionBlockersChanged);
        _playerBlastrix.onExplodeInputStateChanged += OnExplodeInputTypeChanged;
        UntilExit(() => _playerBlastrix.onExplodeInputStateChanged -= OnExplodeInputTypeChanged);
        _playerBlastrix.onIsAutoFireHeldChanged += ShowMode;
        UntilExit(() => _playerBlastrix.onIsAutoFireHeldChanged -= ShowMode);
        _blastrix.onSelectedBombKeyChanged += OnSelectedBombKeyChanged;
        UntilExit(() => _blastrix.onSelectedBombKeyChanged -= OnSelectedBombKeyChanged);
        OnSelectedBombKeyChanged(null, null, _blastrix.SelectedBombKey);
        _button.Value.Clicked += OnButtonClicked;
        UntilExit(() => _button.Value.Clicked -= OnButtonClicked);
        OnExplodeInputTypeChanged(null, PlayerBlastrixExplodeInputState.ExplosionDisabled, _playerBlastrix.ExplodeInputState);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    void OnSelectedBombKeyChanged(IDataSetContext? unit, ItemKeyProvider? oldKey, ItemKeyProvider? newKey)
    {
        _selectedUsableItem = null;
        if (newKey is null || !newKey.TryGetDataSet(out _selectedUsableItem)) return;
        if (!_selectedUsableItem.AllowAutoFireInputMode) _playerBlastrix.InterruptAutoMode();
    }

    void OnButtonClicked()
    {
        // In the first lessons, players click it to blast.
        if (GlobalDataSets.TryGetDataSet<DS_TutorialPersistent>() is { InitialStage: <= InitialTutorialStage.OutOfBomb })
        {
            TellHowToBlast();
            return;
        }
        List<PlayerBlastrixExplodeInputState> cycle = _blastrixGARemoteConfig.AutoExplodeSwitchOrder switch
        {
            PlayerAutoExplodeSwitchOrderType.ManualAutoOff =>
                [PlayerBlastrixExplodeInputState.ExplosionDisabled, PlayerBlastrixExplodeInputState.ExplodeOnInputRelease,
                    PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput],
            PlayerAutoExplodeSwitchOrderType.ManualOffAuto =>
                [PlayerBlastrixExplodeInputState.ExplosionDisabled, PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput,
                    PlayerBlastrixExplodeInputState.ExplodeOnInputRelease],
            _ => [PlayerBlastrixExplodeInputState.ExplosionDisabled, PlayerBlastrixExplodeInputState.ExplodeOnInputRelease],
        };
        if (_selectedUsableItem is { AllowAutoFireInputMode: false } || !IsActiveModuleSuitableForAutoFire())
            cycle.Remove(PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput);
        // While the auto mode is interrupted, the button ends it.
        var mode = _playerBlastrix.IsAutoModeInterrupted ? PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput
            : _playerBlastrix.ExplodeInputState;
        _playerBlastrix.ExplodeInputState = cycle[(cycle.IndexOf(mode) + 1) % cycle.Count];
        DS_FireMode.GlobalSingle.Chosen = _playerBlastrix.ExplodeInputState;
        TellHowToBlast();
    }

    // The button looks as if it threw a bomb.
    void TellHowToBlast() => _textNotificationEvent.Raise(Actor, _playerBlastrix.ExplodeInputState switch
    {
        PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput =>
            "AUTO blasts while you steer, <keys>Space</keys><mouse>a right click</mouse> only once",
        PlayerBlastrixExplodeInputState.ExplodeOnInputRelease => "Blasts with Space, a right click, or when the mouse lets go",
        _ => "Blasts with <keys>Space</keys><mouse>a right click</mouse>",
    });

    bool IsActiveModuleSuitableForAutoFire() =>
        _movementController.ActiveModuleData is { ModulePriority: MovementModulePriority.Base or MovementModulePriority.Rune };

    void OnExplodeInputTypeChanged(IDataSetContext? unit, PlayerBlastrixExplodeInputState oldState,
        PlayerBlastrixExplodeInputState newState)
    {
        var isAuto = newState == PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput;
        var sounds = newState switch
        {
            PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput => _autoExplosionEnabledSFX,
            PlayerBlastrixExplodeInputState.ExplodeOnInputRelease => _manualExplosionEnabledSFX,
            PlayerBlastrixExplodeInputState.ExplosionDisabled => _explosionDisabledEnabledSFX,
            _ => throw new ArgumentOutOfRangeException(nameof(newState), newState, null),
        };
        ShowMode();
        _bgImageUIEffect.Edge = isAuto ? WidgetEdge.Shiny : WidgetEdge.None;
        foreach (var sound in sounds) sound.PlaySound();
        if (_playerBlastrix.IsAutoModeInterrupted) StartRoutine(TellWhyAutoRests());
        else _explainedBomb = null;

        BlastrixHaptic.PlayPreset(newState == PlayerBlastrixExplodeInputState.ExplodeOnInputRelease ? BlastrixHapticType.Medium
            : BlastrixHapticType.Light);
        // Vibrate a second time for the automatic mode.
        if (isAuto) this.SetTimeout(static () => BlastrixHaptic.PlayPreset(BlastrixHapticType.Light), 0.2f);
    }

    IEnumerator TellWhyAutoRests()
    {
        yield return _untilOpened;
        if (_blastrix.SelectedBombKey is { } bomb && bomb != _blastrix.DefaultBomb)
        {
            if (_explainedBomb == bomb) yield break;
            _explainedBomb = bomb;
            _textNotificationEvent.Raise(Actor, $"AUTO rests. Use the {bomb.GetItemName()} with Space or a right click");
        }
        else if (!_hasToldThatAutoRests && !IsActiveModuleSuitableForAutoFire()
        && _movementController.ActiveModuleData is { Activity: { Length: > 0 } activity })
        {
            _hasToldThatAutoRests = true;
            _textNotificationEvent.Raise(Actor, $"AUTO rests while you {activity}. Space and a right click still blast");
        }
    }

    void ShowMode()
    {
        var mode = _playerBlastrix.ExplodeInputState;
        var isAuto = mode == PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput;
        var isHeld = isAuto && _playerBlastrix.IsAutoFireHeld || _playerBlastrix.IsAutoModeInterrupted;
        _autoExplosionHeld.SetActive(isHeld);
        _autoExplosionEnabled.SetActive(isAuto && !isHeld);
        _manualExplosionEnabled.SetActive(mode == PlayerBlastrixExplodeInputState.ExplodeOnInputRelease && !isHeld);
        _explosionDisabledEnabled.SetActive(mode == PlayerBlastrixExplodeInputState.ExplosionDisabled);
    }

    bool IsForbiddenZonesAllows() => _usageModificationZones.IsCapableOfUsing(_blastrixTransform.Position.XY(), _blastrix.SelectedBombKey);

    IEnumerator ContinuousCheck()
    {
        while (true)
        {
            yield return _betweenChecks;
            if (IsForbiddenZonesAllows() != _isForbiddenZonesAllows) UpdateForbidden();
        }
    }

    void OnExplosionBlockersChanged(SignalingList<IActor, Actor> blockers) => UpdateForbidden();

    void UpdateForbidden()
    {
        _isForbiddenZonesAllows = IsForbiddenZonesAllows();
        _bgImageUIEffect.Tone = IsAllowed ? WidgetTone.None : WidgetTone.Grey;
        foreach (var effect in _explosionForbiddenEffects) effect.enabled = !IsAllowed;
    }
}
