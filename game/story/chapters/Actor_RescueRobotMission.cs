namespace Blastrix;

/// <summary>The trapped robot. The unit throws a capsule to free it, and the robot says where to find the sonar.</summary>
public class Actor_RescueRobotMission : StoryChapter
{
    const float SnapSeconds = 0.5f, CapsuleSpeed = 7.5f, CapsuleSpin = 15, Gravity = 10;
    static readonly Vector2 _targetOverRobot = new(0, 2);

    /// <summary>Texts can contain "&lt;depth&gt;" for the sonar's depth in metres.</summary>
    [Authored] BrixDialogue[] _dialogueSequence = [];
    [Authored] SceneObject _container;
    [Authored] Transform _robotTransform;
    [Authored] TimelineDirector _robotRescueTimeline;
    [Authored] ItemKeyProvider _rescueRobotMission;
    [Authored] TriggerArea2D _triggerArea;
    [Authored] Transform _blastrixSnapPosition;
    [Authored] GenericKey _inGamePanelKey;
    [Authored] SceneObject _camera;
    [Authored] SceneObject _balconyCollider;
    [Authored] SceneObject _minimapNotification;
    [Authored] Body _capsuleRigidbody;
    DS_LockedItem _minimapItem = null!;

    public Transform RobotTransform => _robotTransform;

    static IRescueRobotButton? Button => GlobalDataSets.TryGetDataSet<IRescueRobotButton>();

    protected override void OnBegin()
    {
        base.OnBegin();
        _minimapItem = StoryFlow.MiniMapItemKey!.GetDataSet<DS_LockedItem>();
        _container.SetActive(false);
        if (IsCompleted(_rescueRobotMission)) return;
        if (_minimapItem.IsUnlocked) ShowSite();
        else _minimapItem.Lock!.OnCompletedFirstTime += OnMinimapUnlocked;
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopListening();
        _minimapItem.Lock!.OnCompletedFirstTime -= OnMinimapUnlocked;
    }

    protected override void OnReleasedChanged(bool isReleased)
    {
        base.OnReleasedChanged(isReleased);
        if (isReleased) return;
        Button?.Hide();
        if (IsCompleted(_rescueRobotMission)) _container.SetActive(false);
    }

    public void RescueRobot() => PlayScene(Rescue(BRIXPlayerHelper_Blastrix.BlastrixActor!));

    /// <summary>Returns the flatter of the two throws that reach a point at this offset.</summary>
    public static Vector2 LaunchVelocity(Vector2 offset)
    {
        const float Squared = CapsuleSpeed * CapsuleSpeed;
        var root = MathF.Sqrt(MathF.Max(0, Squared * Squared - Gravity * (Gravity * offset.X * offset.X + 2 * offset.Y * Squared)));
        return Vector2.Normalize(new(Gravity * offset.X, Squared - root)) * CapsuleSpeed;
    }

    void OnMinimapUnlocked(string key)
    {
        _minimapItem.Lock!.OnCompletedFirstTime -= OnMinimapUnlocked;
        if (!IsCompleted(_rescueRobotMission)) ShowSite();
    }

    void ShowSite()
    {
        _container.SetActive(true);
        _triggerArea.onTriggerEnterEvent += OnEntered;
        _triggerArea.onTriggerExitEvent += OnExited;
    }

    void OnEntered(Collider collider, IActor? actor) => Button?.Show(this);
    void OnExited(Collider collider, IActor? actor) => Button?.Hide();

    void StopListening()
    {
        _triggerArea.onTriggerEnterEvent -= OnEntered;
        _triggerArea.onTriggerExitEvent -= OnExited;
        Button?.Hide();
    }

    IEnumerator Rescue(IActor unit)
    {
        StopListening();
        _minimapNotification.SetActive(false);
        ShowDuringScene(_camera);
        MissionsController.UnlockMissionSection(StoryFlow.MissionSection_Robot!);
        Complete(_rescueRobotMission);
        ToggleableRequestProvider.CloseToggleable(_inGamePanelKey);

        HoldInPlace(unit, "RescueRobot");
        var snap = _blastrixSnapPosition.Position.XY();
        AtSceneEnd(unit.MovementTransform.MoveTo(snap.XYZ(), SnapSeconds).Kill);
        AtSceneEnd(unit.MovementTransform.TurnTo(0, SnapSeconds).Kill);
        yield return Wait.Seconds(1);

        yield return ThrowCapsule(snap, _robotTransform.Position.XY() + _targetOverRobot);
        _robotRescueTimeline.Play();
        while (_robotRescueTimeline.IsPlaying) yield return Wait.Frame;

        ToggleableRequestProvider.CloseToggleable(_inGamePanelKey);
        _camera.SetActive(false);
        _balconyCollider.SetActive(false);
        yield return Wait.Seconds(0.1f);
        var depth = (DS_StoryFlowGlobal.SonarFoundDepth * Metres.PerUnit).RoundToInt(10);
        yield return Say([.. _dialogueSequence.Select(line => Filled(line, "<depth>", depth))]);
        FlyOff();
    }

    IEnumerator ThrowCapsule(Vector2 from, Vector2 target)
    {
        var velocity = LaunchVelocity(target - from);
        _capsuleRigidbody.transform.Position = from.XYZ();
        ShowDuringScene(_capsuleRigidbody.sceneObject);
        (_capsuleRigidbody.Velocity, _capsuleRigidbody.AngularVelocity) = (velocity, CapsuleSpin);
        yield return Wait.Seconds(MathF.Abs((target.X - from.X) / velocity.X));
        _capsuleRigidbody.sceneObject.SetActive(false);
    }

    void FlyOff()
    {
        foreach (var sprite in _robotTransform.GetComponentsInChildren<SpriteRenderer>()) sprite.SortingOrder = 0;
        _robotTransform.MoveLocalYTo(10, 3).Eased(Ease.InSine).Then(() => _robotTransform.sceneObject.SetActive(false));
    }
}
