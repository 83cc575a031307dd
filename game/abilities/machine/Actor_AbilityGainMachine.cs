/*
 * Offers an ability to a unit that enters the trigger area and, once the button is pressed,
 * unlocks it at the end of a short scene. Control runs from OnEntered through the shared button
 * controller to OnClicked, which starts the Gain routine: dock the unit, play the timeline,
 * unlock, undock. The entered actor and the docked unit are kept in fields between these steps.
 * OnStop can interrupt Gain at either of its waits, so it cleans up the button, the HUD and the
 * dock itself.
 */
namespace Blastrix;

/// <summary>A machine on a map that unlocks an ability: it docks the unit and plays a cut-scene.</summary>
public class Actor_AbilityGainMachine : SelfStartingActor
{
    const string FreezeRequestID = "AbilityGainMachine", SyncRequester = "AbilityGainMachineUnlock";
    const float DockSeconds = 0.25f;

    [Authored] RefVar<ItemKeyProvider> _abilityKey = new();
    /// <summary>Hides the HUD while it is enabled.</summary>
    [Authored] InGamePanelMinimizeRequester _hudHider;
    [Authored] TimelineDirector _playableDirector;
    [Authored] TriggerArea2D _triggerArea;
    [Authored] Transform _snapPoint;
    /// <summary>Leave it empty if unlocking the ability already opens a panel.</summary>
    [Authored] GenericKey? _shownUnlockedPanelKey;
    [Authored] SceneObject[] _abilityUnlockedSceneObjects = [], _abilityLockedSceneObjects = [], _deActivatedOnUnlockBegin = [];
    DS_LockedItem _lockedItem = null!;
    IAbilityGainMachineButtonController? _abilityButtonController;
    IActor? _triggerAreaActor, _dockedUnit;

    public ItemKeyProvider Ability => _abilityKey.Value;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_abilityKey);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        // Must be set before UpdateVisuals runs and the trigger handlers are attached, because
        // UpdateVisuals and OnEntered read it.
        _lockedItem = _abilityKey.Value.GetDataSet<DS_LockedItem>();
        UpdateVisuals();
        _triggerArea.onTriggerEnterEvent += OnEntered;
        _triggerArea.onTriggerExitEvent += OnExited;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _triggerArea.onTriggerEnterEvent -= OnEntered;
        _triggerArea.onTriggerExitEvent -= OnExited;
        StopAllRoutines();
        HideButton();
        ShowHud();
        Undock();
    }

    void UpdateVisuals()
    {
        foreach (var part in _abilityUnlockedSceneObjects) part.SetActive(_lockedItem.IsUnlocked);
        // The second group follows the locked parts here, but Gain hides it earlier, before the
        // timeline plays.
        foreach (var part in _abilityLockedSceneObjects.Concat(_deActivatedOnUnlockBegin)) part.SetActive(!_lockedItem.IsUnlocked);
    }

    void OnEntered(Collider collider, IActor? actor)
    {
        // The ability stays locked until the timeline has ended, so a docked unit must also block
        // the button, or a second press would start Gain twice.
        if (_lockedItem.IsUnlocked || _dockedUnit is not null) return;
        _triggerAreaActor = actor;
        if (GlobalServices.TryGetService(out _abilityButtonController)) _abilityButtonController.Show(transform, OnClicked);
    }

    void OnExited(Collider collider, IActor? actor) => HideButton();

    void HideButton()
    {
        _abilityButtonController?.Hide(transform);
        _abilityButtonController = null;
    }

    void OnClicked()
    {
        HideButton();
        _hudHider.enabled = true;
        StartRoutine(Gain(_triggerAreaActor!));
    }

    IEnumerator Gain(IActor unit)
    {
        Dock(unit);
        foreach (var part in _deActivatedOnUnlockBegin) part.SetActive(false);
        // As long as the tweens in Dock, so the timeline starts with the unit in place.
        yield return Wait.Seconds(DockSeconds);
        _playableDirector.Play();
        yield return Wait.Seconds(_playableDirector.Duration);

        _lockedItem.Lock!.Unlock();
        DS_GameCloudSyncPersistent.GlobalSingle.RequestUpload(SyncRequester);
        // With a panel, the HUD stays hidden until one of the two callbacks shows it again.
        if (_shownUnlockedPanelKey is null) ShowHud();
        else GlobalServices.GetService<IGameStateDependentPanelProvideService>().PreparePanel(_shownUnlockedPanelKey, OnPanelPrepared,
        _ => ShowHud(), alsoOpen: true);
        Undock();
        UpdateVisuals();
    }

    void Dock(IActor unit)
    {
        _dockedUnit = unit;
        unit.Hold(this, FreezeRequestID);
        unit.MovementTransform.MoveTo(_snapPoint.Position.WithZ(0), DockSeconds);
        unit.MovementTransform.TurnTo(0, DockSeconds);
    }

    void Undock()
    {
        // OnStop also calls this when nothing is docked, and a docked unit may have been destroyed
        // meanwhile.
        if (_dockedUnit.IsAlive())
        {
            Tweens.Kill(_dockedUnit.MovementTransform);
            _dockedUnit.LetGo(this, FreezeRequestID);
        }
        _dockedUnit = null;
    }

    void OnPanelPrepared(IActor panel)
    {
        // The panel can arrive after OnStop, which has already shown the HUD, so no routine is
        // started then.
        if (IsRunning) StartRoutine(ShowHudBehind(panel.GetDataSet<DS_IToggleable>()));
    }

    IEnumerator ShowHudBehind(DS_IToggleable panel)
    {
        while (!panel.IsOpeningOrOpened) yield return Wait.Frame;
        yield return Wait.Frame;
        ShowHud();
    }

    void ShowHud() => _hudHider.OrNull()?.enabled = false;
}
