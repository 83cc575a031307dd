/*
 * Animates a panel with named clips and passes each status on to overridable hooks. The base data
 * decides when to play; PlayClip starts the clip and, for transitions and the closed clip, a
 * static routine that waits for its end and then calls back. At most one such callback is kept,
 * and starting another clip cancels it. The actor subscribes to the data's status event while it
 * runs.
 */
namespace Norvane;

/// <summary>Panel data that animates with the named clips of one player. A transition without a clip finishes immediately.</summary>
public class DS_QAToggleable : DS_ToggleableBaseImplementation
{
    [Authored] QuickAnimComponent _quickAnimComponent;
    [Authored] string _openingAnimationName = "Opening";
    [Authored] string _openedAnimationName = "Opened";
    [Authored] string _closingAnimationName = "Closing";
    [Authored] string _closedAnimationName = "Closed";
    Routine? _callBackRoutine;

    public QuickAnimComponent QuickAnimComponent { get => _quickAnimComponent; set => _quickAnimComponent = value; }
    public string OpeningAnimationName { get => _openingAnimationName; set => _openingAnimationName = value; }
    public string OpenedAnimationName { get => _openedAnimationName; set => _openedAnimationName = value; }
    public string ClosingAnimationName { get => _closingAnimationName; set => _closingAnimationName = value; }
    public string ClosedAnimationName { get => _closedAnimationName; set => _closedAnimationName = value; }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        StopCallback();
    }

    protected override void OnBeforeChangingStatusToOpening()
    {
        base.OnBeforeChangingStatusToOpening();
        // The closed clip's callback may have disabled the player. Enabling it here also covers
        // opening modes that play no clip until the opening is finished.
        _quickAnimComponent.enabled = true;
    }

    protected override void ExecuteAnimatedOpening() => PlayClip(_openingAnimationName, CheckoutOpeningFinished);
    protected override void OnExecuteOpenedView() => PlayClip(_openedAnimationName, null);
    protected override void ExecuteAnimatedClosing() => PlayClip(_closingAnimationName, CheckoutClosingFinished);
    /// <summary>
    /// The player is disabled only after the closed clip has ended, or without waiting if there is
    /// no such clip.
    /// </summary>
    protected override void OnExecuteClosedView() => PlayClip(_closedAnimationName, () => _quickAnimComponent.enabled = false);
    protected override void OnExecuteToggleableStopView() => StopCallback();

    void PlayClip(string clipName, Action? onEnded)
    {
        // Cancels the previous wait, so a closing that is interrupted by an opening cannot close
        // the panel later.
        StopCallback();
        _quickAnimComponent.enabled = true;
        if (onEnded is not null) _callBackRoutine = StaticUpdater.StartStaticRoutine(PlayClipRoutine(clipName, onEnded));
        else if (_quickAnimComponent.HasAnimationClip(clipName)) _quickAnimComponent.Play(clipName);
    }

    // A destroyed player never calls back; in that case stopping the panel ends the transition.
    IEnumerator PlayClipRoutine(string clipName, Action onEnded)
    {
        if (_quickAnimComponent.IsAlive() && _quickAnimComponent.HasAnimationClip(clipName))
        {
            _quickAnimComponent.Play(clipName);
            while (_quickAnimComponent.IsAlive() && _quickAnimComponent.IsPlaying) yield return null;
        }
        // Must stay the last step: the callback usually leads back to PlayClip, which stops this
        // very routine and may store a new one in the field. For that reason the field is not
        // cleared here.
        if (_quickAnimComponent.IsAlive()) onEnded();
    }

    void StopCallback()
    {
        StaticUpdater.StopStaticRoutine(_callBackRoutine);
        _callBackRoutine = null;
    }
}

/// <summary>A panel animated by named clips. Subclasses are notified of each status before its state is entered.</summary>
public class QAToggleableActor : CommandedPanelActor<DS_QAToggleable>
{
    protected virtual void OnOpening() { }
    protected virtual void OnOpened() { }
    protected virtual void OnClosing() { }
    protected virtual void OnClosed() { }

    protected override void OnStop()
    {
        base.OnStop(); // which can change the status
        // Done after the base call so that a transition completed by the stop still reaches its
        // hook, such as OnClosed for a panel stopped while closing.
        _toggleableData.onStatusChanged -= TellStatus;
    }

    protected override void OnInitialViewExecuted()
    {
        base.OnInitialViewExecuted();
        // The initial view raises no event, so the starting status, Opened or Closed, is reported
        // by hand.
        TellStatus(_toggleableData);
        // Subscribed before PanelActor adds its own handler, which is why the hooks run before the
        // state is entered.
        _toggleableData.onStatusChanged += TellStatus;
    }

    void TellStatus(DS_IToggleable panel) => Guard.Run(panel.Status switch
    {
        ToggleableStatus.Opening => OnOpening,
        ToggleableStatus.Opened => OnOpened,
        ToggleableStatus.Closing => OnClosing,
        _ => OnClosed,
    }, this);
}
