/*
 * Takes a platform from ruin to owned platform to current base. Requests arrive through an event,
 * and the ruin and the owned platform each compare the requested key with their own. The ruin
 * waits for the last brick of its animation and then pays, while an owned platform only waits a
 * moment. Both call the request's callback before they write the selected platform's key. The
 * state of the current base then drives the lift and the darkness from the game state.
 */
namespace Blastrix;

/// <summary>Requests that a platform becomes the base. If the player does not own it, it is bought first.</summary>
public class PlatformEstablishRequestArgs
{
    public required ItemKeyProvider RequestedKey { get; init; }
    /// <summary>
    /// Called once, just before the platform becomes the base. Not called if the repair is interrupted or the player cannot pay.
    /// </summary>
    public Action<PlatformEstablishRequestArgs>? OnEstablishEnded { get; set; }
}

/// <summary>A ruin. On request it is rebuilt, paid for and made the base.</summary>
public class State_RebasePlatform_NotPurchased : State_RebasePlatformBase
{
    [Authored, Resolved] DSGetter<DS_PlatformNotEstablished> _platform = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);
    [Authored, Resolved] DSGetter<DS_TerrainSection> _terrainSection = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);
    [Authored] EventField<PlatformEstablishRequestArgs> _establishRequested = new();
    /// <summary>
    /// Set from the accepted request until the last brick lands. While it is set, a rebuild counts
    /// as under way and zone changes are ignored.
    /// </summary>
    PlatformEstablishRequestArgs? _establishRequestArgs;

    PlatformEstablishAnimation? Animation => _platform.Required.EstablishAnimation;

    protected override void OnEnter()
    {
        base.OnEnter();
        var section = _terrainSection.Required;
        section.onPlayerInsideBaseZoneChanged += OnBaseZoneChanged;
        UntilExit(() => section.onPlayerInsideBaseZoneChanged -= OnBaseZoneChanged);
        // Without a pending request, a brick that lands after this state has ended can neither
        // charge the player nor select the platform.
        UntilExit(() => _establishRequestArgs = null);
        RegisterToEventField(_establishRequested, OnEstablishRequested);
        // The unit may already be inside on entry, in which case no change event would start the
        // shaking.
        if (section.IsPlayerInsideBaseZone) OnBaseZoneChanged(Actor, true);
    }

    void OnBaseZoneChanged(IActor section, bool isInside)
    {
        // Entering or leaving the zone must not touch the animator during a rebuild, since leaving
        // would clear its ready flag.
        if (Animation is null) Log.Error("Establish Animation is null, cannot play establish animation", this);
        else if (_establishRequestArgs is not null) return;
        else if (isInside) Animation.GetReadyToEstablish();
        else Animation.StopEstablishing();
    }

    void OnEstablishRequested(EventArgs args, PlatformEstablishRequestArgs request)
    {
        if (request.RequestedKey != PlatformKey) return;
        // A second request during a rebuild takes the place of the first without restarting the
        // clip, so only the latest one gets its callback.
        var isUnderWay = _establishRequestArgs is not null;
        _establishRequestArgs = request;
        if (!isUnderWay) Animation?.Establish(OnLastBrick);
    }

    void OnLastBrick()
    {
        if (_establishRequestArgs is not { } request) return;
        // Must be cleared before the purchase: if that fails, the zone handler below would
        // otherwise return early and leave the ruin without its shaking.
        _establishRequestArgs = null;
        var inventory = GlobalDataSets.GetDataSet<IInventory>();
        // Ownership is checked first, so a platform that is already owned is not paid for again.
        if (!IsPlatformPurchased
            && !PlatformKey.GetDataSet<BuyAbleItemDataset>().TryBuy(inventory, inventory, PlatformKey, 0, saveInventory: true))
        {
            Animation!.Collapse();
            // Brings the ruin back to its waiting state: ready for another try if the unit is
            // still inside, calm if it has left.
            OnBaseZoneChanged(Actor, _terrainSection.Required.IsPlayerInsideBaseZone);
            return;
        }
        request.OnEstablishEnded?.Invoke(request);
        SelectAsBase();
    }
}

/// <summary>An owned platform that is not the base. On request it becomes the base for free.</summary>
public class State_PlatformEstablished_NotSelected : State_RebasePlatformBase
{
    const float SecondsToSelect = 0.5f;

    [Authored, Resolved] DSGetter<PercentageEffectedObjectsDataset> _percentageEffected = new();
    [Authored, Resolved]
    DSGetter<DS_PlatformEstablished> _platformEstablished = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);
    [Authored] EventField<PlatformEstablishRequestArgs> _establishRequested = new();

    DS_PlatformEstablished Platform => _platformEstablished.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Puts the visuals of an unused platform in place without animation: the lift is visible
        // but down, and the darkness is off.
        Platform.RebasePump!.SetActive(true);
        Platform.RebaseDarkness!.SetActive(false);
        _percentageEffected.Required.Percentage = 0;
        Platform.PumpHeight = Platform.RebasePumpDeactiveYPosition;
        RegisterToEventField(_establishRequested, OnEstablishRequested);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Cancels a selection that is still waiting, so its callback is not called and the key is
        // not written.
        StopAllRoutines();
        Platform.RebasePump!.SetActive(false);
    }

    void OnEstablishRequested(EventArgs args, PlatformEstablishRequestArgs request)
    {
        if (request.RequestedKey == PlatformKey) StartRoutine(Select(request));
    }

    IEnumerator Select(PlatformEstablishRequestArgs request)
    {
        yield return Wait.Seconds(SecondsToSelect);
        request.OnEstablishEnded?.Invoke(request);
        SelectAsBase();
    }
}

/// <summary>The current base. Between runs its lift is up and the mine around it is dark.</summary>
public class State_PlatformEstablished_Selected : MonoStateComponent
{
    const float PumpSeconds = 1;

    [Authored, Resolved] DSGetter<PercentageEffectedObjectsDataset> _percentageEffected = new();
    [Authored, Resolved]
    DSGetter<DS_PlatformEstablished> _platformEstablished = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);
    [Authored] EventField<bool> _platformDarknessFadeRequest = new();

    DS_PlatformEstablished Platform => _platformEstablished.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        // The lift and the darkness jump to the values that fit the current game state. Only later
        // changes are animated.
        var isAtBase = BrixGameStateProvider.PlayerInBase;
        Platform.RebasePump!.SetActive(true);
        Platform.RebaseDarkness!.SetActive(isAtBase);
        _percentageEffected.Required.Percentage = isAtBase ? 1 : 0;
        Platform.PumpHeight = PumpHeightFor(isAtBase);
        // Lets others fade the darkness without a change of game state. The lift stays where it
        // is.
        RegisterToEventField(_platformDarknessFadeRequest, (_, fadeIn) => StartFade(fadeIn));
        BrixGameStateProvider.onGameStateChanged += OnGameStateChanged;
        UntilExit(() => BrixGameStateProvider.onGameStateChanged -= OnGameStateChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Platform.RebasePump!.SetActive(false);
        Platform.RebaseDarkness!.SetActive(false);
    }

    void OnGameStateChanged(BlastrixGameState old, BlastrixGameState state)
    {
        // Other game states leave the lift and the darkness as they are.
        if (state is not (BlastrixGameState.Base or BlastrixGameState.Release)) return;
        var isAtBase = state == BlastrixGameState.Base;
        // A lift that is still moving the other way is stopped first, so that two tweens do not
        // fight over its height.
        Tweens.Kill(Platform.Pump);
        Platform.Pump.MoveLocalYTo(PumpHeightFor(isAtBase), PumpSeconds).Eased(Ease.Linear);
        StartFade(isAtBase);
    }

    float PumpHeightFor(bool isAtBase) => isAtBase ? Platform.RebasePumpActiveYPosition : Platform.RebasePumpDeactiveYPosition;

    void StartFade(bool fadeIn)
    {
        // Only one fade may write the percentage at a time.
        StopAllRoutines();
        // The darkness must be active before it can be seen fading in. On the way out it stays
        // active until the fade has ended.
        if (fadeIn) Platform.RebaseDarkness!.SetActive(true);
        StartRoutine(Fade(fadeIn));
    }

    /// <summary>
    /// Both curves are read by elapsed share, and the fade-out curve is inverted: a curve value of
    /// 0.25 leaves the darkness at 0.75. A fade starts at the beginning of its curve, even if it
    /// interrupts another one halfway.
    /// </summary>
    IEnumerator Fade(bool fadeIn)
    {
        var darkness = _percentageEffected.Required;
        for (var timer = new Timer(fadeIn ? Platform.RebaseDarknessDuration : Platform.RebaseDarknessFadeOutDuration); timer.Tick();)
        {
            darkness.Percentage = fadeIn
                ? Platform.RebaseDarknessFadeInCurve.Evaluate(timer.Percentage)
                : 1 - Platform.RebaseDarknessFadeOutCurve.Evaluate(timer.Percentage);
            yield return Wait.Frame;
        }
        // Sets the exact end value, whatever the curve gave in the last frame.
        darkness.Percentage = fadeIn ? 1 : 0;
        Platform.RebaseDarkness!.SetActive(fadeIn);
    }
}
