/*
 * Keeps an object visible only while its own mission is open and the one before it is done. Once
 * the optional section is unlocked, control goes round a loop: Evaluate sets the visibility and
 * hands the mission that can change it next to Watch, whose event or poll leads back to Evaluate.
 * The loop ends when the own mission is completed or the behaviour stops.
 */
namespace Blastrix;

/// <summary>Shows an object, such as a marker or a guide, while its mission is the next one to do.</summary>
public class ActivateSceneObjectIfMissionIsNextTarget : ActorBehaviour
{
    static readonly Wait _pollInterval = Wait.Seconds(2.5f);

    [Authored] SceneObject _objectToActivate;
    [Authored] SOContext_MissionSection? _missionSectionToCheck;
    /// <summary>
    /// If null, the own mission counts as next as soon as the section allows it.
    /// </summary>
    [Authored] SOContext_Mission? _previousMissionKey;
    [Authored] SOContext_Mission? _selfMissionKey;
    IMissionsController? _missionsController;
    ICompleteFirstTimeInforming? _registeredCompleteInforming;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        if (_selfMissionKey is null)
        {
            Log.Error($"[ActivateSceneObjectIfMissionIsNextTarget] _selfMissionKey is not assigned on '{name}'. Disabling object.");
            _objectToActivate.SetActive(false);
            return;
        }
        _missionsController = GlobalServices.GetService<IMissionsController>();
        if (_missionSectionToCheck is null || _missionsController.IsMissionSectionUnlocked(_missionSectionToCheck))
        {
            Evaluate();
            return;
        }
        _objectToActivate.SetActive(false);
        _missionsController.OnMissionSectionUnlocked += OnMissionSectionUnlocked;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _missionsController?.OnMissionSectionUnlocked -= OnMissionSectionUnlocked;
        StopWatching();
    }

    void OnMissionSectionUnlocked(ItemKeyProvider section)
    {
        if (section != _missionSectionToCheck) return;
        _missionsController!.OnMissionSectionUnlocked -= OnMissionSectionUnlocked;
        Evaluate();
    }

    void Evaluate()
    {
        // Drops the previous event handler or poll first, so that at most one mission is watched
        // at a time.
        StopWatching();
        var isOpen = !_missionsController!.IsMissionCompleted(_selfMissionKey!);
        var isNext = _previousMissionKey is null || _missionsController.IsMissionCompleted(_previousMissionKey);
        _objectToActivate.SetActive(isOpen && isNext);
        // With mission A before this object's mission B: while A is open, the object is hidden and
        // A is watched; when A completes, it is shown and B is watched; when B completes, it is
        // hidden and nothing is watched.
        if (isOpen) Watch((isNext ? _selfMissionKey : _previousMissionKey)!.GetDataSet<DS_MissionItem>());
    }

    void Watch(DS_MissionItem mission)
    {
        _registeredCompleteInforming = mission.Mission as ICompleteFirstTimeInforming;
        // A mission that cannot announce its completion is checked every 2.5 seconds instead.
        if (_registeredCompleteInforming is null) StartRoutine(Poll(mission));
        else _registeredCompleteInforming.OnCompletedFirstTime += OnMissionCompleted;
    }

    IEnumerator Poll(DS_MissionItem mission)
    {
        while (!mission.IsCompleted) yield return _pollInterval;
        Evaluate();
    }

    void OnMissionCompleted(string key) => Evaluate();

    void StopWatching()
    {
        _registeredCompleteInforming?.OnCompletedFirstTime -= OnMissionCompleted;
        _registeredCompleteInforming = null;
        StopAllRoutines();
    }
}
