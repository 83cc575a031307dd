namespace Blastrix;

/// <summary>The robot explains a platform to a player who comes upon it and does not own it. Once for each load of the level.</summary>
public class Actor_FirstBaseTutorial : Actor
{
    const string TutorialName = "FirstBaseTutorial";

    [Authored] DSVarGetter<ItemKeyProvider> _selfBase = new();
    [Authored] DSVarGetter<string> _selectedBase = new();
    [Authored] EventField<FollowTargetChangeArgs> _followTargetChange = new();
    [Authored] EventField<Transform> _endFollow = new();
    [Authored] StoryAIModel _robot;
    [Authored] ActorDetectingArea _actorDetectionArea;
    [Authored] BrixDialogue[] _tutorialDialogues = [];
    [Authored] RobotRadio _radio = new();
    IBlastrixMovementController? _playerMovementController;
    CancellationTokenSource? _cancellationTokenSource;
    BrixDialogueRequest? _dialogue;
    bool _hasPlayed;

    ItemKeyProvider SelfBase => _selfBase.Value;
    string SelectedBase => _selectedBase.Value;
    bool IsNeeded => !_hasPlayed && SelfBase.GetCountInDefaultInventory() == 0 && SelectedBase != SelfBase.Key;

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
        LetGo();
        _robot.OrNull()?.sceneObject.SetActive(false);
    }

    void OnPlayerEnterDetectionArea(IActor actor, Collider? collider)
    {
        _cancellationTokenSource = _cancellationTokenSource.RefreshToken();
        WaitUntilTutorialReadyToShowUp(actor, _cancellationTokenSource.Token).Forget(this);
    }

    void OnPlayerExitDetectionArea(IActor actor, Collider? collider) => Cancel();

    // The player can go home while the robot flies in.
    void OnPlayerReleasedChanged(bool isReleased)
    {
        if (!isReleased && _playerMovementController is not null) StopIfNot();
    }

    async Task WaitUntilTutorialReadyToShowUp(IActor actor, CancellationToken token)
    {
        while (DS_Tutorial.GlobalSingle.AnyFocusedTutorial(TutorialRunStage.InGame) || !BrixGameStateProvider.IsPlayerReleased)
            await Wait.Frame.For(token);
        if (!IsNeeded) return;
        _hasPlayed = true;
        Disarm();
        DS_Tutorial.GlobalSingle.AddTutorial(TutorialName, TutorialRunStage.InGame, focusOnScreen: true);
        _playerMovementController = actor.GetDataSet<IBlastrixMovementController>();
        _playerMovementController.RequestFreezeMovement(TutorialName, resetVelocity: true);

        if (!RobotRadio.IsNeeded)
        {
            _robot.sceneObject.SetActive(true);
            var isOnRight = actor.MovementTransform.Position.X > transform.Position.X;
            await _robot.ShowUp(actor, isOnRight ? StoryAIModel.Direction.Right : StoryAIModel.Direction.Left);
            Log.Info("Showed up");
        }
        // The player can repair the platform while the robot flies in.
        if (_playerMovementController is not null && SelfBase.GetCountInDefaultInventory() == 0)
        {
            _followTargetChange.Raise(this, new(transform, 0, 0));
            var request = _dialogue = DS_DialogueSystem.GlobalSingle.RequestDialogue(_radio.Relay(_tutorialDialogues));
            // Polled, since a dialogue that another panel cuts short ends without its callback.
            while (!request.IsDialogueSequenceEnded && _dialogue == request) await Wait.Frame.For(CancellationToken.None);
        }
        if (_playerMovementController is not null) await OnDialogueSequenceEnded();
    }

    async Task OnDialogueSequenceEnded()
    {
        LetGo();
        if (!_robot.sceneObject.ActiveSelf) return;
        await _robot.Disappear(StoryAIModel.Direction.Right);
        _robot.OrNull()?.sceneObject.SetActive(false);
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

    void LetGo()
    {
        if (_playerMovementController is not { } movement) return;
        (var wasTalking, _dialogue, _playerMovementController) = (_dialogue is not null, null, null);
        GlobalDataSets.TryGetDataSet<DS_Tutorial>()?.RemoveTutorial(TutorialName);
        if (wasTalking) GlobalDataSets.TryGetDataSet<DS_DialogueSystem>()?.CloseDialogue();
        _endFollow.Raise(this, transform);
        movement.RequestUnFreezeMovement(TutorialName);
    }
}
