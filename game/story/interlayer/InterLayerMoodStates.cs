/*
 * Changes the surroundings of a chamber through dark overlays and a minimized HUD.
 * State_InterLayerDarkenRequest puts itself into the chamber's DarkenRequestingObjects, and
 * State_InterLayerDarken fades the overlays when that list changes, so requests can overlap and
 * the overlays stay dark until the list is empty. State_InterLayerMinimizeInGameUI does not use
 * the list: it registers itself with the HUD panel, and evaluates again when the unit's presence
 * or the panel's prepared status changes.
 */
namespace Blastrix;

/// <summary>Fades in the chamber's dark overlays while there is at least one request, and fades them out afterwards.</summary>
public class State_InterLayerDarken : MonoStateComponent
{
    const float FadeSeconds = 1;

    [Authored, Resolved] DSGetter<DS_InterLayer> _interLayer = new();

    public SpriteRenderer[] DarkenSprites => _interLayer.Required.LayerDarkenSprites;

    protected override void OnEnter()
    {
        base.OnEnter();
        var requests = _interLayer.Required.DarkenRequestingObjects;
        Execute(requests);
        requests.onChange += Execute;
        UntilExit(() => requests.onChange -= Execute);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        // Hidden at once, because the routine that would hide them after the fade has just been
        // stopped.
        HideSprites();
    }

    void Execute(SignalingList<INorvaneObject, INorvaneObject> requests)
    {
        // Stops a pending HideAfterFade. If a new request came 0.5 seconds after the last one
        // ended, the old routine would switch the overlays off halfway through the new fade.
        StopAllRoutines();
        var (isDark, isFading) = (requests.Count > 0, false);
        foreach (var sprite in DarkenSprites)
        {
            // Activated first, so that the fade can be seen. Without requests, inactive overlays
            // are skipped, so entering an undarkened chamber starts no fade and no hiding routine.
            if (isDark) sprite.sceneObject.SetActive(true);
            else if (!sprite.sceneObject.IsActive) continue;
            // Ends the previous fade, which would otherwise pull the alpha the other way.
            Tweens.Kill(sprite);
            sprite.FadeTo(isDark ? 1 : 0, FadeSeconds);
            isFading = true;
        }
        if (isFading && !isDark) StartRoutine(HideAfterFade());
    }

    IEnumerator HideAfterFade()
    {
        yield return Wait.Seconds(FadeSeconds);
        HideSprites();
    }

    void HideSprites()
    {
        foreach (var sprite in DarkenSprites) sprite.sceneObject.SetActive(false);
    }
}

/// <summary>Requests that the chamber's surroundings are dark.</summary>
public class State_InterLayerDarkenRequest : InterLayerPresenceFollower, INorvaneObject
{
    [Authored] bool _onlyIfPlayerInLayer = true;

    protected override void OnExit()
    {
        base.OnExit();
        InterLayer.DarkenRequestingObjects.Remove(this);
    }

    protected override void Evaluate(bool isInside)
    {
        // With _onlyIfPlayerInLayer off, presence does not matter: the request is made on entry
        // and withdrawn in OnExit.
        if (isInside || !_onlyIfPlayerInLayer) InterLayer.DarkenRequestingObjects.Add(this);
        else InterLayer.DarkenRequestingObjects.Remove(this);
    }
}

/// <summary>Applies the chamber's preset to the HUD while a living unit is inside.</summary>
public class State_InterLayerMinimizeInGameUI : InterLayerPresenceFollower
{
    [Authored] GenericKey _inGamePanelKey;
    /// <summary>
    /// Null while the panel is not prepared.
    /// </summary>
    DS_InGamePanel? _inGamePanel;

    public IToggleableProvideService ToggleableProvideService => GlobalServices.GetService<IToggleableProvideService>();

    protected override void OnEnter()
    {
        var panels = ToggleableProvideService;
        _inGamePanel = FindPanel();
        panels.OnToggleablePreparedStatusChanged += OnPreparedStatusChanged;
        UntilExit(() => panels.OnToggleablePreparedStatusChanged -= OnPreparedStatusChanged);
        // Called last, because it runs Evaluate at once, which needs the panel found above.
        base.OnEnter();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Evaluate(isInside: false);
    }

    protected override void Evaluate(bool isInside)
    {
        // Stops the health loop of an earlier call. That loop can then no longer unregister, so
        // the else branch does it.
        StopAllRoutines();
        if (isInside && _inGamePanel is not null) StartRoutine(MinimizeWhileAlive(_inGamePanel));
        else _inGamePanel?.UnRegisterFromMinimizeRequest(InGamePanelMinimizeRequestPreset.InterLayer, this);
    }

    /// <summary>
    /// Needs a unit in the layer when it starts. It checks the health every frame, because death
    /// need not change the presence, and gives the HUD back when the health reaches 0.
    /// </summary>
    IEnumerator MinimizeWhileAlive(DS_InGamePanel panel)
    {
        panel.RegisterToMinimizeRequest(InGamePanelMinimizeRequestPreset.InterLayer, this);
        var health = InterLayer.BlastrixInLayer!.GetDataSet<IBlastrixAttributeProvider>().HealthAttribute!;
        while (health.Current > 0) yield return Wait.Frame;
        panel.UnRegisterFromMinimizeRequest(InGamePanelMinimizeRequestPreset.InterLayer, this);
    }

    // Ignore other panels, which open and close during a run. Otherwise the HUD would stay minimized.
    void OnPreparedStatusChanged(string id, bool isPrepared)
    {
        if (id != _inGamePanelKey.ID) return;
        // If the panel is reported as prepared but not found, the known one is kept. If it is no
        // longer prepared, the field becomes null and Evaluate just stops the loop.
        _inGamePanel = isPrepared ? FindPanel() ?? _inGamePanel : null;
        Evaluate(InterLayer.IsPlayerInLayer);
    }

    DS_InGamePanel? FindPanel() =>
        ToggleableProvideService.GetToggleableIfPrepared(_inGamePanelKey.ID, out var panel) ? panel.TryGetDataSet<DS_InGamePanel>() : null;
}
