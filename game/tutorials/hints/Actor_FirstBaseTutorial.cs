namespace Blastrix;

/// <summary>
/// Makes the robot explain a platform when the player reaches one without owning it. Once per load of the level, and only the first time in
/// a scene.
/// </summary>
public class Actor_FirstBaseTutorial : Actor
{
    [Authored] DSVarGetter<ItemKeyProvider> _selfBase = new();
    [Authored] DSVarGetter<string> _selectedBase = new();
    [Authored] StoryAIModel _robot;
    [Authored] ActorDetectingArea _actorDetectionArea;
    [Authored] BrixDialogue[] _tutorialDialogues = [];
    [Authored] RobotRadio _radio = new();
    CancellationTokenSource? _cancellationTokenSource;
    bool _hasPlayed, _isTalking;

    ItemKeyProvider SelfBase => _selfBase.Value;
    string SelectedBase => _selectedBase.Value;
    bool IsRepaired => SelfBase.GetCountInDefaultInventory() > 0;
    bool IsNeeded => !_hasPlayed && !IsRepaired && SelectedBase != SelfBase.Key;

    protected override void OnBegin()
    {
        base.OnBegin();
        _selfBase.GetDataSet(this);
        _selectedBase.GetDataSet(this);
        if (Lessons.AreSkipped || !IsNeeded)
        {
            StopIfNot();
            return;
        }
        _actorDetectionArea.onActorEnter += OnPlayerEnterDetectionArea;
        _actorDetectionArea.onActorExit += OnPlayerExitDetectionArea;
        _actorDetectionArea.sceneObject.SetActive(true);
        BrixGameStateProvider.onPlayerReleasedChanged += OnPlayerReleasedChanged;
    }

    protected override void OnStop()
    {
        base.OnStop();
        BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleasedChanged;
        Cancel();
        Disarm();
        _isTalking = false;
        _robot.OrNull()?.sceneObject.SetActive(false);
    }

    void OnPlayerEnterDetectionArea(IActor actor, Collider? collider)
    {
        _cancellationTokenSource = _cancellationTokenSource.RefreshToken();
        WaitUntilTutorialReadyToShowUp(_cancellationTokenSource.Token).Forget(this);
    }

    void OnPlayerExitDetectionArea(IActor actor, Collider? collider) => Cancel();

    // The player may go home while the robot is flying in.
    void OnPlayerReleasedChanged(bool isReleased)
    {
        if (!isReleased && _isTalking) StopIfNot();
    }

    async Task WaitUntilTutorialReadyToShowUp(CancellationToken token)
    {
        while (DS_Tutorial.GlobalSingle.AnyFocusedTutorial(TutorialRunStage.InGame) || !BrixGameStateProvider.IsPlayerReleased)
            await Wait.Frame.For(token);
        if (!IsNeeded) return;
        _hasPlayed = _isTalking = true;
        Disarm();
        var talk = DS_DialogueSystem.GlobalSingle.PlayScene(new()
        {
            Name = "FirstBaseTutorial",
            Lines = _radio.Relay(_tutorialDialogues),
            Subject = transform,
            Entrance = RobotRadio.IsNeeded ? null : BringOutRobot,
        });
        // The player may repair the platform during a remark.
        while (!talk.IsDialogueSequenceEnded && _isTalking && !IsRepaired) await Wait.Frame.For(CancellationToken.None);
        talk.IsDialogueSequenceEnded = true;
        if (!_isTalking || !_robot.sceneObject.ActiveSelf) return;
        await _robot.Disappear(StoryAIModel.Direction.Right);
        _robot.OrNull()?.sceneObject.SetActive(false);
    }

    async Task BringOutRobot(IActor unit)
    {
        _robot.sceneObject.SetActive(true);
        var isOnRight = unit.MovementTransform.Position.X > transform.Position.X;
        await _robot.ShowUp(unit, isOnRight ? StoryAIModel.Direction.Right : StoryAIModel.Direction.Left);
        Log.Info("Showed up");
    }

    void Cancel()
    {
        _cancellationTokenSource?.Cancel();
        _cancellationTokenSource = null;
    }

    void Disarm()
    {
        _actorDetectionArea.onActorEnter -= OnPlayerEnterDetectionArea;
        _actorDetectionArea.onActorExit -= OnPlayerExitDetectionArea;
        _actorDetectionArea.OrNull()?.sceneObject.SetActive(false);
    }
}
