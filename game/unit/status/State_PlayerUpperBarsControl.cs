/*
 * Decides which of the unit's bars is open and whether the row is visible. OnShowRequested opens a
 * bar at once or puts it into ActivationQueue, and ShowInTurn closes it when its time is up and
 * goes on with the queue. Open alone changes _activeProgressBar and raises the open and close
 * events. _progressBarRoutine is stopped before another turn starts, so two turns never compete.
 * KeepRow works apart from this: hiding scales the row, while the turns go on.
 */
namespace Blastrix;

/// <summary>
/// The row above the player's unit. It shows the requested bar or text with the highest priority. The others follow, from the lowest
/// priority. Some depths, panels and dialogues hide the whole row.
/// </summary>
public class State_PlayerUpperBarsControl : MonoStateComponent
{
    const float FadeTime = 0.5f;

    [Authored] EventField<IActor> _showEvent = new();
    [Authored] EventField<IActor> _hideEvent = new();
    [Authored] EventField _openIfNot = new();
    [Authored] EventField _closeIfNot = new();
    [Authored] EventField _hidePlayerBars = new();
    [Authored] EventField _unHidePlayerBars = new();
    [Authored] Transform _upperBarParent;
    [Authored] Actor[] _playerUpperBars = [];
    IActor? _activeProgressBar;
    Routine? _progressBarRoutine;
    bool _isHidden, _wasAllowed;

    /// <summary>The waiting bars, next one first.</summary>
    public List<IActor> ActivationQueue { get; } = [];
    public DS_InGameProgressBar? ActiveProgressBarDataset => _activeProgressBar is { } bar ? DataOf(bar) : null;

    protected override void OnEnter()
    {
        base.OnEnter();
        Tweens.Kill(_upperBarParent);
        _upperBarParent.LocalScale = Vector3.One;
        (_isHidden, _wasAllowed) = (false, true);
        ActivationQueue.Clear();
        RegisterToEventField(_showEvent, OnShowRequested);
        RegisterToEventField(_hideEvent, OnHideRequested);
        RegisterToEventField(_hidePlayerBars, _ => _isHidden = true);
        RegisterToEventField(_unHidePlayerBars, _ => _isHidden = false);
        foreach (var bar in _playerUpperBars)
        {
            // Set before the bars begin, because bars such as Actor_PlayerUpperText then look up
            // data of their user.
            bar.UserActor = Actor;
            bar.InitializeIfNot();
            bar.BeginIfNot();
        }
        RegisterUpdate(UpdateMode.LateUpdate, KeepRow);
    }

    protected override void OnExit()
    {
        base.OnExit();
        ActivationQueue.Clear();
        Open(null);
        foreach (var bar in _playerUpperBars) bar.StopIfNot();
        StopRoutine(_progressBarRoutine);
    }

    void OnShowRequested(EventArgs _, IActor bar)
    {
        if (ActivationQueue.Contains(bar)) return;
        var data = DataOf(bar);
        data.UpdatedTime = Clock.Now;
        // An equal priority wins: with 5 open, a request with 5 replaces it and one with 4 waits.
        // The replaced bar is closed, not queued. The open bar itself also gets through and
        // restarts its time.
        if (data.Priority < (ActiveProgressBarDataset?.Priority ?? 0))
        {
            ActivationQueue.AddToOrderedList(bar, static other => -DataOf(other).Priority);
            return;
        }
        StopRoutine(_progressBarRoutine);
        Open(bar);
        // Without a limit no turn runs, so the bar stays until it is hidden or replaced.
        if (data.MaxDuration > 0) _progressBarRoutine = StartRoutine(ShowInTurn(bar));
    }

    void OnHideRequested(EventArgs _, IActor bar)
    {
        if (bar != _activeProgressBar)
        {
            ActivationQueue.Remove(bar);
            return;
        }
        StopRoutine(_progressBarRoutine);
        Open(null);
        if (ActivationQueue.Count > 0) _progressBarRoutine = StartRoutine(ShowInTurn(null));
    }

    // If a bar is requested again while it is open, it stays longer.
    IEnumerator ShowInTurn(IActor? shown)
    {
        while (true)
        {
            if (shown is not null)
            {
                var data = DataOf(shown);
                // Leaves the bar open; the queue waits until a later request starts a new turn.
                if (data.MaxDuration <= 0) yield break;
                while (Clock.Now < data.UpdatedTime + data.MaxDuration) yield return null;
            }
            if (ActivationQueue.Count == 0) break;
            shown = ActivationQueue[0];
            ActivationQueue.RemoveAt(0);
            Open(shown);
        }
        Open(null);
    }

    void Open(IActor? bar)
    {
        var old = _activeProgressBar;
        _activeProgressBar = bar;
        // Reopening a bar that is already open would make it flicker.
        if (old is not null && old != bar) _closeIfNot.Raise(old);
        if (bar is not null) _openIfNot.Raise(bar);
    }

    // Keep it upright while the unit rolls.
    void KeepRow()
    {
        _upperBarParent.DrawnRotation = Quaternion.Identity;
        // Depth is the negative height: a row at y -30 is at depth 30.
        var isAllowed = !_isHidden && !PlayerStatusInfoModificationZone.IsBlastrixBarsBlocked(-_upperBarParent.Position.Y);
        // A tween starts on a change only; restarting it in each frame would keep the fade from
        // finishing.
        if (isAllowed == _wasAllowed) return;
        _wasAllowed = isAllowed;
        Tweens.Kill(_upperBarParent);
        _upperBarParent.ScaleTo(isAllowed ? 1 : 0, FadeTime);
    }

    static DS_InGameProgressBar DataOf(IActor bar) => bar.GetDataSet<DS_InGameProgressBar>();
}
