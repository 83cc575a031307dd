/*
 * Prompts the player to use the sonar, by a marker over an object, a tutorial request and a swap
 * of scene objects. The marker spawner and the tutorial trigger both keep their detecting area
 * switched off until the sonar is unlocked: an unlocked sonar leads to OnSonarUnlocked at once, a
 * locked one through OnCompletedFirstTime. From then on the area's events drive them, and the
 * marker also follows the detected state of its object. Stopping or destroying takes the handlers
 * off again. The perk swap stands alone and runs at each enabling.
 */
namespace Blastrix;

/// <summary>Once the sonar is unlocked, shows a marker over an undetected object while the unit is near it.</summary>
public class ACM_SonarUsageIndicatorSpawner : ActorBehaviour
{
    static readonly Vector3 IndicatorOffset = new(0, 0, -0.05f);

    [Authored] DSGetter<DS_RadarDetectable> _detectableData = new();
    [Authored] bool _onlyShowImportant = true;
    [Authored] SceneObject _indicatorBlueprint;
    [Authored] ActorDetectingArea _detectingArea;

    SceneObject? _indicatorInstance;
    /// <summary>
    /// Stays null if this object is not to have a marker, and OnBehaviourReadyToStop then skips its
    /// clean-up.
    /// </summary>
    DS_LockedItem? _sonarLock;

    public bool ShowIfRadarNotDetected => !_onlyShowImportant || Detectable.IsImportantForRadar;

    DS_RadarDetectable Detectable => _detectableData.Required;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _detectableData.GetDataSet(Actor);
        _detectingArea.enabled = false;
        if (!ShowIfRadarNotDetected) return;
        _sonarLock = DS_PlayerAbilityLogic.GlobalSingle.SonarAbility!.GetDataSet<DS_LockedItem>();
        // OnSonarUnlocked does not read its key, so an empty one will do for the direct call.
        if (_sonarLock.IsUnlocked) OnSonarUnlocked("");
        else _sonarLock.Lock!.OnCompletedFirstTime += OnSonarUnlocked;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        if (_sonarLock is null) return; // most ore never needs a marker
        Detectable.onIsDetectedChanged -= OnDetectedChanged;
        SetWatching(false);
        if (_sonarLock.Lock is { } sonarLock) sonarLock.OnCompletedFirstTime -= OnSonarUnlocked;
        _sonarLock = null;
    }

    void OnSonarUnlocked(string itemKey)
    {
        Detectable.onIsDetectedChanged += OnDetectedChanged;
        SetWatching(!Detectable.IsDetected);
    }

    void OnDetectedChanged(IActor? actor, bool old, bool isDetected) => SetWatching(!isDetected);

    void SetWatching(bool isWatching)
    {
        // Taking the handler off first keeps it at one however often this runs, and changes caused
        // by switching the area do not reach it. The present state is then read directly, since a
        // handler hears only of later changes.
        _detectingArea.onHasAnyDetectedActorChanged -= OnUnitNearChanged;
        _detectingArea.enabled = isWatching;
        ShowIndicator(isWatching && _detectingArea.HasAnyDetectedActor);
        if (isWatching) _detectingArea.onHasAnyDetectedActorChanged += OnUnitNearChanged;
    }

    void OnUnitNearChanged(bool isNear, IActor actor) => ShowIndicator(isNear);

    void ShowIndicator(bool isShown)
    {
        // The old marker goes first, so two calls with true in a row still leave one marker.
        if (_indicatorInstance.IsAlive()) Objects.Destroy(_indicatorInstance);
        _indicatorInstance = isShown
            ? Objects.Clone(_indicatorBlueprint, transform.TransformPoint(IndicatorOffset), Quaternion.Identity, transform)
            : null;
    }
}

/// <summary>Requests the sonar tutorial when the unit enters an area, until it has been shown three times.</summary>
public class SonarUsageIndicator : Component
{
    const int MaxShowCount = 2;

    [Authored] ActorDetectingArea _tutorialShowArea;

    DS_TutorialPersistent _tutorialPersistentDataset = null!;
    DS_LockedItem? _sonarLock;

    protected override void WhenStarted()
    {
        _tutorialPersistentDataset = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        _sonarLock = DS_PlayerAbilityLogic.GlobalSingle.SonarAbility!.GetDataSet<DS_LockedItem>();
        _tutorialShowArea.enabled = false;
        if (_sonarLock.IsUnlocked) OnSonarUnlocked("");
        else _sonarLock.Lock!.OnCompletedFirstTime += OnSonarUnlocked;
    }

    protected override void WhenDestroyed()
    {
        _tutorialShowArea.onActorEnter -= OnActorEnter;
        if (_sonarLock?.Lock is { } sonarLock) sonarLock.OnCompletedFirstTime -= OnSonarUnlocked;
    }

    void OnSonarUnlocked(string itemKey)
    {
        // Counts 0, 1 and 2 pass and 3 does not. The count is read here, when the sonar is or
        // becomes unlocked, and not at each entry.
        if (_tutorialPersistentDataset.SonarUsageShowCount > MaxShowCount) return;
        _tutorialShowArea.onActorEnter += OnActorEnter;
        _tutorialShowArea.enabled = true;
    }

    static void OnActorEnter(IActor actor, Collider? collider) =>
        DS_Tutorial.GlobalSingle.SonarUsageTutorialRequested?.Invoke();
}

/// <summary>When enabled, shows one set of objects and hides another, depending on the VIP perk.</summary>
public class ActivateIfVIPSonarEnabled : Component
{
    [Authored] List<SceneObject> _objectsToActivate = [];
    [Authored] List<SceneObject> _objectsToDeactivate = [];

    protected override void WhenEnabled()
    {
        // Without the data set the perk counts as absent, and the second list is shown. A change
        // of the perk has no effect here until the next enabling.
        var isVIP = GlobalDataSets.TryGetDataSet<DS_TerrainSpawnedResourcesGlobal>(out var resources) && resources.IsVIPBuryEnabled;
        foreach (var shown in _objectsToActivate) shown.SetActive(isVIP);
        foreach (var hidden in _objectsToDeactivate) hidden.SetActive(!isVIP);
    }
}
