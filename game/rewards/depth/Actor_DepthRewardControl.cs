/*
 * Compares the depth of the current run with the claimed rewards once a second and adds or removes
 * the badge. The released state of the player drives it: each change ends the old Watch routine
 * and clears the badge, and a release on a map with rewards starts a new one.
 * State_DepthRewardPanelControl stores the claims that Watch reads.
 */
namespace Blastrix;

/// <summary>Shows a badge during a run when the unit has reached the depth of a reward that has not been claimed.</summary>
public class Actor_DepthRewardControl : Actor
{
    public const string RequestName = "DepthRewardNotification";
    static readonly Wait _betweenChecks = Wait.Seconds(1);

    [Authored] DSGetter<DS_PointNotifications> _pointNotifications = new();
    [Authored] AudioClipsData _notificationSound = new();
    DS_DepthRewardGlobal _depthRewardGlobal = null!;
    DS_DepthRewardPersistent _depthRewardPersistent = null!;
    DS_BlastrixGameState _gameState = null!;
    Routine? _watch;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _depthRewardGlobal = DS_DepthRewardGlobal.GlobalSingle;
        _depthRewardPersistent = GlobalDataSets.GetDataSet<DS_DepthRewardPersistent>();
        _gameState = DS_BlastrixGameState.GlobalSingle;
        _pointNotifications.GetDataSet(null);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _gameState.onPlayerReleasedChanged += OnPlayerReleasedChanged;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _gameState.onPlayerReleasedChanged -= OnPlayerReleasedChanged;
        // Reuses the handler to end the routine and remove the badge, as if the run were over.
        OnPlayerReleasedChanged(false);
    }

    void OnPlayerReleasedChanged(bool isReleased)
    {
        StopRoutine(_watch);
        _pointNotifications.Required.TryRemoveNotification(RequestName);
        if (isReleased && _depthRewardGlobal.TryGetMapReward(DS_MapLoad.GlobalSingle.ActiveMap, out var marks))
            _watch = StartRoutine(Watch(marks));
    }

    IEnumerator Watch(MapDepthReward marks)
    {
        var notifications = _pointNotifications.Required;
        // Another listener of this event resets the depth of the last run.
        yield return null;
        while (true)
        {
            marks.GetReward(DS_PlayerLogic.GlobalSingle.MaxDepthInLastRun, out var reached);
            // Both indexes are -1 if there is nothing, so a new player above the first depth gets
            // no badge. With index 1 claimed, reaching index 2 adds it. The sound depends on the
            // add succeeding, not on each check.
            if (reached <= _depthRewardPersistent.GetCurrentRewardIndex(marks.Map)) notifications.TryRemoveNotification(RequestName);
            else if (notifications.TryAddNotification(new(RequestName, _depthRewardGlobal.PointNotificationBlueprint)))
                PlaySoundExtension.Play(_notificationSound, 1);
            yield return _betweenChecks;
        }
    }
}
