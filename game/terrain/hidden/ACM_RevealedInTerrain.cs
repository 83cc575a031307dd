/*
 * Checks in a routine which of the marked circles around a buried object are free of foreground,
 * and turns the result into progress, a piece event and a final reveal. InitializeState restores
 * the saved flags, and StartRevealCheck then begins the passes unless the object is already
 * revealed. The passes repeat until enough circles are free or the flag is set from outside. Radar
 * detection is a separate, optional path that shares only the silhouette animation.
 */
namespace Blastrix;

/// <summary>Measures how much of a buried object has been dug free, and raises an event when it is enough.</summary>
public class ACM_RevealedInTerrain : ActorBehaviour
{
    const int FramesPerPoint = 3;
    const string PlayTrigger = "Play";

    static readonly QueryFilter Filter = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);
    static readonly Wait OverlapWait = Wait.Seconds(0.5f);

    /// <summary>Each child is a circle, with its x scale as the diameter, that must be free of rock.</summary>
    [Authored] Transform? _overlapPointsParent;
    /// <summary>The share of the points that must be free.</summary>
    [Authored] float _revealAcceptThreshold = 1;
    [Authored] Animator? _silhouetteAnimator;
    [Authored] WorldText? _progressText;
    [Authored] bool _handleRadarDetection;
    [Authored] DSGetter<DS_RadarDetectable> _radarDetectable = new();
    [Authored] EventField _radarEvent = new();

    bool _isRevealed;
    Routine? _overlapRoutine;

    /// <summary>Raised with a value from 0 to 1.</summary>
    public event Action<float>? OnProgressChanged;
    public event Action? OnRevealed, OnPieceCleared;

    protected override void OnRegisterActor()
    {
        base.OnRegisterActor();
        Log.Info("Registering " + Actor, this);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        StopRevealCheck();
        _radarEvent.Unregister(Actor, OnRadarEvent);
    }

    public void InitializeState(bool isRevealed, bool isRadarDetected)
    {
        _isRevealed = isRevealed;
        ShowProgress(isRevealed ? 1 : 0);
        SetDetected(isRadarDetected);
        // SetDetected has just unregistered the handler, so calling this method again still leaves
        // one registration.
        if (_handleRadarDetection && !isRadarDetected) _radarEvent.Register(Actor, OnRadarEvent);
    }

    public void SetDetected(bool isDetected)
    {
        if (!_handleRadarDetection) return;
        if (_radarDetectable.TryGetDataSet(Actor, out var radar)) radar.IsDetected = isDetected;
        else Log.Error("Radar detectable data not found for " + Actor, this);
        // Once the state has been set, radar events no longer play the silhouette.
        _radarEvent.Unregister(Actor, OnRadarEvent);
    }

    /// <summary>
    /// Changes the flag alone. A running check sees it before its next pass, then reports full
    /// progress; the pass under way can still raise OnRevealed.
    /// </summary>
    public void SetRevealed(bool isRevealed) => _isRevealed = isRevealed;

    public void StartRevealCheck()
    {
        if (_isRevealed) return;
        Log.Info("Starting reveal check for " + Actor, this);
        // Two checks at once would report progress and pieces twice.
        StopRevealCheck();
        _overlapRoutine = StartRoutine(Check());
    }

    public void StopRevealCheck() => StopRoutine(_overlapRoutine);

    IEnumerator Check()
    {
        // Starts at zero for each check, so circles that were already free are announced again
        // after a restart.
        var mostClear = 0;
        OnProgressChanged?.Invoke(0);
        while (!_isRevealed && _overlapPointsParent is { ChildCount: var count } points)
        {
            var clear = 0;
            for (var i = 0; i < count; i++)
            {
                var point = points.GetChild(i);
                if (Physics.OverlapCircle(point.Position.XY(), point.LocalScale.X / 2, Filter) is null) clear++;
                // Spreads the physics queries over time: 8 points take 24 frames for one pass.
                for (var frame = 0; frame < FramesPerPoint; frame++) yield return Wait.Frame;
            }

            // Rounds the tolerated number of blocked points down. With 8 points and a threshold of
            // 0.75, 2 may stay blocked and 6 are needed, so 3 free points report 0.5. With no
            // points nothing is needed, and the first pass reveals the object.
            var needed = count - ((1 - _revealAcceptThreshold) * count).FloorToInt();
            if (count > 0) Report(needed < 1 ? 1 : ((float)clear / needed).Clamp01());
            // Only a new maximum counts, so a point that is covered and freed again raises
            // nothing. Several points freed within one pass raise one event.
            if (clear > mostClear)
            {
                mostClear = clear;
                _silhouetteAnimator?.SetTrigger(PlayTrigger);
                OnPieceCleared?.Invoke();
            }
            Log.Info($"Overlap check: {clear}/{count}, acceptable non-clear: {count - needed}", this);
            if (clear < needed) yield return OverlapWait;
            else
            {
                _isRevealed = true;
                OnRevealed?.Invoke();
            }
        }
        // Comes after OnRevealed, so listeners get the reveal before this last progress value.
        Report(1);
    }

    void Report(float progress)
    {
        ShowProgress(progress);
        OnProgressChanged?.Invoke(progress);
    }

    void ShowProgress(float progress) => _progressText?.Text = $"{(progress * 100).RoundToInt()}%";

    void OnRadarEvent(EventArgs args) => _silhouetteAnimator?.SetTrigger(PlayTrigger);
}
