/*
 * Darkens the screen, either for code that moves something or for the whole way home. Other code
 * uses ITeleportPanel, while the pre-base event starts GoHome, which lets the members of the
 * dark-screen event work in sequence and then ends its own turn in the pre-base sequence. While
 * _isRebaseTeleportPanelActivated is set, GoHome owns the panel: activation runs its callback at
 * once, and deactivation does nothing. The service is registered from OnBegin to OnStop.
 */
namespace Blastrix;

/// <summary>Darkens the screen for code that has to move something behind it.</summary>
public interface ITeleportPanel
{
    /// <summary>
    /// The callback may be null. On the way home it runs inside this call, otherwise after
    /// TimeToDarken, and not at all if the panel is deactivated before that.
    /// </summary>
    void ActivateTeleportPanel(Action? onScreenDarkened);
    void DeactivateTeleportPanel();
}

public class DS_RebasePanel : DataSet
{
    /// <summary>The hole that closes.</summary>
    public RectTransform RebaseMask;
    public RectTransform RebaseBlack;
}

/// <summary>
/// The dark screen on the way home. Behind it, the features prepare the base in sequence. A time limit makes sure that the screen does not
/// stay dark.
/// </summary>
public class ToggleableActor_RebasePanel : ToggleableActor, ITeleportPanel
{
    /// <summary>The time limit for each feature, in real seconds.</summary>
    const float LongestTurn = 15;
    /// <summary>Seconds until the screen is completely dark.</summary>
    const float TimeToDarken = 1;

    [Authored] AsyncEventField _rebaseDarkScreenDelegation = new();
    [Authored] AsyncEventField _prebaseDelegation = new();
    [Authored] DS_RebasePanel _rebasePanelData = new();
    bool _isRebaseTeleportPanelActivated;

    public RectTransform RebaseMask => _rebasePanelData.RebaseMask;
    public RectTransform RebaseBlack => _rebasePanelData.RebaseBlack;

    public void ActivateTeleportPanel(Action? onScreenDarkened)
    {
        if (_isRebaseTeleportPanelActivated) onScreenDarkened?.Invoke();
        else StartRoutine(Darken());

        IEnumerator Darken()
        {
            Open();
            yield return Wait.Seconds(TimeToDarken);
            onScreenDarkened?.Invoke();
        }
    }

    public void DeactivateTeleportPanel()
    {
        // GoHome closes the panel itself. Without this check, a feature that deactivates the panel
        // while it prepares the base would stop GoHome before it finishes the pre-base operation.
        if (_isRebaseTeleportPanelActivated) return;
        StopAllRoutines();
        ToggleableRequestProvider.OpenPreviousOfGivenToggleable(ActorID);
    }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_rebasePanelData);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        RebaseBlack.SetParent(RebaseMask);
        _prebaseDelegation.TryRegisterEvent(this, OnPreBase, PreBaseDelegationPriorities.TeleportPanel, null);
        GlobalServices.RegisterService<ITeleportPanel>(this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        // A stopped GoHome does not reach its own reset, and a flag left on would make
        // DeactivateTeleportPanel ignore calls after the next start.
        _isRebaseTeleportPanelActivated = false;
        PausesRun.SetTransition(this, false);
        _prebaseDelegation.TryUnregisterEvent(this);
        GlobalServices.UnRegisterService<ITeleportPanel>(this);
    }

    protected override void OnStatusStateEntered()
    {
        base.OnStatusStateEntered();
        PausesRun.SetTransition(this, !_toggleableData.IsClosed);
    }

    void OnPreBase(IEventContext? context)
    {
        StopAllRoutines();
        StartRoutine(GoHome());
    }

    IEnumerator GoHome()
    {
        _isRebaseTeleportPanelActivated = true;
        Open();
        yield return Wait.Seconds(TimeToDarken);

        var isReady = false;
        // If no sequence starts, nothing will call back, so the loop must not wait.
        if (!_rebaseDarkScreenDelegation.TryStartSequencedEvent(this, _ => isReady = true)) isReady = true;
        var work = _rebaseDarkScreenDelegation.GetOperation(this)!;
        for (var (atWork, since) = (work.CurrentOperatingMember, Clock.RealNow); !isReady;)
        {
            yield return Wait.Frame;
            // Each new member gets the full limit: three features of 14 seconds each finish in 42
            // seconds without a skip, but one that needs more than 15 is logged and skipped.
            if (work.CurrentOperatingMember != atWork) (atWork, since) = (work.CurrentOperatingMember, Clock.RealNow);
            else if (Clock.RealNow - since > LongestTurn)
            {
                Log.Error($"{work.CurrentOperatingMemberDebugName} keeps the player from coming home; the game goes on without it.", this);
                work.SkipCurrentMember();
            }
        }
        yield return Wait.Seconds(0.5f);
        // OnPreBase returns while the screen is still darkening, so the panel's turn in the
        // pre-base sequence lasts until this call.
        _prebaseDelegation.FinishOperation();
        _isRebaseTeleportPanelActivated = false;
        ToggleableRequestProvider.CloseToggleable(ActorID);
    }

    // The window may have become wider.
    void Open()
    {
        RebaseBlack.SetSize(0, Screen.Width);
        ToggleableRequestProvider.OpenToggleable(ActorID);
    }
}
