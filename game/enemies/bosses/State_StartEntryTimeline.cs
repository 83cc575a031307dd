namespace Blastrix;

/// <summary>Disables the boss's physics and makes it part of a timeline for its entrance, then restores it and begins it.</summary>
public class State_StartEntryTimeline : MonoStateComponent
{
    const string ControlName = "RazivodControl";
    const int BossTrack = 2;

    /// <summary>Resolved on the boss.</summary>
    [Authored] DSGetter<TransformRegistryDataSet> _transformRegistry = new();
    [Authored] Transform _timelineParent;
    [Authored] SceneObject _timelineBlueprint;
    public TransformKey LeftFootTransformKey, RightFootTransformKey;

    SceneObject? _timelineInstance;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Enter(Actor));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        HandBack(Actor);
    }

    IEnumerator Enter(IActor boss)
    {
        yield return Wait.Frame;
        _timelineInstance = Objects.Clone(_timelineBlueprint, _timelineParent);
        boss.StopIfNot();
        boss.transform.SetParent(_timelineInstance.transform.FindDeepChild(ControlName), keepWorldPose: false);
        SetFree(boss, false);
        boss.transform.ResetLocalPosRot();

        var director = _timelineInstance.GetComponent<TimelineDirector>()!;
        director.Bind(BossTrack, boss.sceneObject.GetComponentInChildren<Animator>()!);
        TimelineBrainCamSetter.BindRig(director);
        var (parts, steps) = (_transformRegistry.GetDataSet(boss)!, _timelineInstance.GetComponent<TimelineFootstepActions>()!);
        (steps.LeftFoot, steps.RightFoot) = (parts.Get(LeftFootTransformKey), parts.Get(RightFootTransformKey));
        director.Play();
        yield return Wait.Seconds(director.Duration);

        HandBack(boss);
        boss.BeginIfNot();
    }

    void HandBack(IActor boss)
    {
        if (!_timelineInstance.IsAlive()) return;
        if (boss.IsAlive() && !boss.IsBeingDestroyed)
        {
            boss.transform.SetParent(null);
            SetFree(boss, true);
        }
        Objects.Destroy(_timelineInstance);
        _timelineInstance = null;
    }

    static void SetFree(IActor boss, bool isFree)
    {
        boss.sceneObject.GetComponentInChildren<AimSolver>()?.enabled = isFree;
        var body = boss.MovementTransform.GetComponent<Body>()!;
        body.ResetVelocities();
        body.Simulated = isFree;
    }
}

/// <summary>Shows dust and plays the next of its sounds for each step in a timeline.</summary>
public class TimelineFootstepActions : Component
{
    public Transform? LeftFoot, RightFoot;
    [Authored] SceneObject? _footstepFx;
    [Authored] Vector3 _fxOffset;
    [Authored] AudioClip[] _footstepClips = [];
    [Authored] AudioSource _audioSource;
    int _stepIndex;

    public void OnLeftStep() => Step(LeftFoot!);
    public void OnRightStep() => Step(RightFoot!);

    void Step(Transform foot)
    {
        if (_footstepFx is not null) DefaultPoolProvider.Retrieve(_footstepFx, foot.Position + _fxOffset, Quaternion.Identity);
        if (_footstepClips.Length == 0) return;
        _audioSource.PlayOneShot(_footstepClips[_stepIndex]);
        _stepIndex = (_stepIndex + 1) % _footstepClips.Length;
    }
}

/// <summary>Binds the camera tracks of a timeline to the level's rig when it is enabled.</summary>
public class TimelineBrainCamSetter : Component
{
    [Authored] SceneObject _timelineInstance;

    protected override void WhenEnabled() => BindRig(_timelineInstance.GetComponent<TimelineDirector>()!);

    public static void BindRig(TimelineDirector director)
    {
        if (Camera.Main?.transform.Parent?.GetComponentInChildren<CameraRig>() is { } rig) director.Bind(rig);
    }
}
