namespace Blastrix.VideoAd;

/// <summary>
/// The clips that the capture studio can stage. In the first one, a unit that is too weak to dig wins triple bombs, and a component of its
/// own paces it.
/// </summary>
public enum StudioSequence
{
    BoxOnLeft = 0,
    Ad5 = 5, Ad6, Ad7, Ad8, Ad9, Ad10, Ad11, Ad12,
    Ad14 = 14, Ad15, Ad16, Ad17, Ad18, Ad19, Ad20, Ad21, Ad22, Ad23, Ad24, Ad25, Ad26, Ad27, Ad28, Ad29,
}

/// <summary>An object that is only on the set of some sequences.</summary>
public class StudioProp
{
    public SceneObject Prop;
    public StudioSequence[] Sequences = [];
}

/// <summary>
/// The capture studio: stocks the inventory, hides the HUD, shows a hand where the player presses, turns keys into shortcuts, and plays a
/// scripted sequence that waits for its cues from the keyboard. Only for scenes with a save of their own.
/// </summary>
public partial class VideoAdControlState : MonoStateComponent
{
    const int MinStock = 50, MaxStock = 150;

    [Authored, Resolved] DSGetter<DS_InputDataset> _inputDataset = new();
    [Authored, Resolved] DSGetter<DS_Canvas> _canvasDataset = DSGetter<DS_Canvas>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_BlastrixSkinOwner> _playerShellDataset = new();
    [Authored, Resolved] DSGetter<DS_Blastrix> _playerBomb = new();
    [Authored, Resolved] DSGetter<DS_BlastrixGameState> _baseGameState = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physics = new();
    [Authored, Resolved] DSVarGetter<Transform?> _cameraFollow = new();
    /// <summary>Whether the unit may fire.</summary>
    [Authored, Resolved] DSVarGetter<bool> _bombShootLock = new();

    [Authored] EventField<CameraRigImpulseArgs> _impulseEvent = new();
    [Authored] EventField<ExplosionSignalArgs> _explosionEvent = new();
    [Authored] EventField _openChest = new();
    [Authored] EventField _sonarRequest = new();

    /// <summary>Carries the hand.</summary>
    [Authored] Canvas _tutorialPanel;
    [Authored] SceneObject _handUp, _handDown;
    /// <summary>Kept inactive while the studio is open.</summary>
    [Authored] SceneObject[] _turnedOff = [];
    /// <summary>Deactivated once, a second after the release.</summary>
    [Authored] SceneObject[] _releasedTurnedOff = [];
    [Authored] SceneObject _textNotification;
    [Authored] StudioProp[] _props = [];

    [Authored] ItemKeyProvider _coinKey;
    [Authored] int _coinCount = 9560;
    /// <summary>The level of the unit's Power.</summary>
    [Authored] int _bombLevel;
    [Authored] ItemKeyProvider _shellUpgradeKey;
    [Authored] int _shellLevel;
    [Authored] Image _joystick_1, _joystick_2;

    [Authored] ItemKeyProvider _defaultBomKey, _tripleBombKey, _flameKey, _bomb3, _well, _shotgun, _saw, _nuclear;
    /// <summary>Stocked with random counts, and selected with the keypad.</summary>
    [Authored] ItemKeyProvider[] _itemKeyList = [];
    [Authored] GenericKey _depthPanel, _bombSelectMenu;

    [Authored] bool _isEnabled;
    [Authored] bool _showHandEnabled;
    /// <summary>What is staged unless <see cref="Chosen"/> says otherwise.</summary>
    [Authored] StudioSequence _sequence = StudioSequence.Ad29;
    PanelHold? _map;
    int _spentDefaultBombs;

    /// <summary>The sequence to stage when a studio opens; null for the scene's own. It outlasts a restart.</summary>
    public static StudioSequence? Chosen { get; set; }
    /// <summary>False for pictures without the hand.</summary>
    public static bool HasHand { get; set; } = true;

    DS_Blastrix Unit => _playerBomb.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!_isEnabled) return;
        var sequence = Chosen ?? _sequence;
        foreach (var prop in _props) prop.Prop.SetActive(prop.Sequences.Contains(sequence));
        _tutorialPanel.sceneObject.SetActive(_showHandEnabled && HasHand);
        // Space only gives the cues.
        KeyFinger.FireKey = Key.Enter;
        (_map = new(this)).Prepare(_depthPanel);
        StartRoutine(Delayed());
        foreach (var bomb in BombPlayCommands.AllBombs) BombPlayCommands.Unlock(bomb);
        foreach (var item in _itemKeyList)
            DefaultPlayerInventory.SetItemCount(item, Chance.Range(MinStock, MaxStock), saveImmediately: false);
        if (StepsOf(sequence) is { } steps) StartRoutine(steps);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_isEnabled)
        {
            KeyFinger.FireKey = Key.Space;
            _map?.Release();
            UnregisterUpdate(UpdateMode.LateUpdate, OnUpdate);
            DefaultPlayerInventory.onItemRemoved -= DefaultPlayerInventoryOnItemRemoved;
        }
        StopAllRoutines();
    }

    IEnumerator? StepsOf(StudioSequence sequence) => sequence switch
    {
        StudioSequence.Ad5 => Ad5(),
        StudioSequence.Ad6 => Ad6(),
        StudioSequence.Ad7 => Ad7(),
        StudioSequence.Ad8 => Ad8(),
        StudioSequence.Ad9 => Ad9(),
        StudioSequence.Ad10 => Ad10(),
        StudioSequence.Ad11 => Ad11(),
        StudioSequence.Ad12 => Ad12(),
        StudioSequence.Ad14 => Ad14(),
        StudioSequence.Ad15 => Ad15(),
        StudioSequence.Ad16 => Ad16(),
        StudioSequence.Ad17 => Ad17(),
        StudioSequence.Ad18 => Ad18(),
        StudioSequence.Ad19 => Ad19(),
        StudioSequence.Ad20 => Ad20(),
        StudioSequence.Ad21 => Ad21(),
        StudioSequence.Ad22 => Ad22(),
        StudioSequence.Ad23 => Ad23(),
        StudioSequence.Ad24 => Ad24(),
        StudioSequence.Ad25 => Ad25(),
        StudioSequence.Ad26 => Ad26(),
        StudioSequence.Ad27 => Ad27(),
        StudioSequence.Ad28 => Ad28(),
        StudioSequence.Ad29 => Ad29(),
        _ => null,
    };

    IEnumerator Delayed()
    {
        yield return null;
        yield return null;
        Power = _bombLevel;
        DefaultPlayerInventory.SetItemCount(_shellUpgradeKey, _shellLevel, saveImmediately: false);
        DefaultPlayerInventory.SetItemCount(_coinKey, _coinCount, saveImmediately: false);
        _joystick_1.enabled = _joystick_2.enabled = false;
        RegisterUpdate(UpdateMode.LateUpdate, OnUpdate);
        StartRoutine(DelayedTurnedOff());
        DefaultPlayerInventory.onItemRemoved += DefaultPlayerInventoryOnItemRemoved;
    }

    IEnumerator DelayedTurnedOff()
    {
        yield return Released();
        yield return Wait.Seconds(1);
        if (!_baseGameState.Required.PlayerReleased) yield break;
        foreach (var hidden in _releasedTurnedOff) hidden.SetActive(false);
    }

    // Replaced in the same frame, but not here: the other listeners would first hear the new count, and then the old one.
    void DefaultPlayerInventoryOnItemRemoved(string key, int count)
    {
        if (key == BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb?.Key) _spentDefaultBombs++;
    }

    void OnUpdate()
    {
        if (_spentDefaultBombs > 0)
        {
            var spent = _spentDefaultBombs;
            _spentDefaultBombs = 0;
            Give(BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb!, spent);
        }
        foreach (var hidden in _turnedOff) hidden.SetActive(false);
        ShowHand();
        ReadShortcuts();
    }

    void ShowHand()
    {
        var isPressed = _inputDataset.Required.HasInput;
        _handDown.SetActive(isPressed);
        _handUp.SetActive(!isPressed);
        _handDown.transform.Position = _handUp.transform.Position = _canvasDataset.Required.GetCanvasInputPosition();
    }

    void ReadShortcuts()
    {
        SelectOn(Key.Digit1, _defaultBomKey);
        SelectOn(Key.Digit2, _tripleBombKey);
        SelectOn(Key.Digit3, _flameKey);
        SelectOn(Key.Digit4, _bomb3);
        SelectOn(Key.Digit5, _well);
        SelectOn(Key.Digit6, _shotgun);
        SelectOn(Key.Digit7, _nuclear);
        if (Keyboard.WasPressed(Key.D)) ToggleableRequestProvider.Toggle(new ToggleableRequestArgs("", _depthPanel));
        for (var i = 0; i < 5 && i < _itemKeyList.Length; i++) SelectOn(Key.Keypad1 + i, _itemKeyList[i]);
        if (Keyboard.WasPressed(Key.L)) _bombShootLock.Value = !_bombShootLock.Value;
        if (Keyboard.WasPressed(Key.P)) ToggleableRequestProvider.OpenToggleable(_bombSelectMenu);
        if (Keyboard.WasPressed(Key.S)) _sonarRequest.Raise(Actor);
    }

    void SelectOn(Key key, ItemKeyProvider bomb)
    {
        if (Keyboard.WasPressed(key)) Select(bomb);
    }
}
