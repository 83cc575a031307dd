namespace Blastrix;

/// <summary>
/// Makes the robot explain a platform when the player reaches one without owning it, once per load of the level.
/// </summary>
public class Actor_FirstBaseTutorial : Actor
{
    const string TutorialName = "FirstBaseTutorial";

    [Authored] DSVarGetter<ItemKeyProvider> _selfBase = new();
    [Authored] DSVarGetter<string> _selectedBase = new();
    [Authored] StoryAIModel _robot;
    [Authored] ActorDetectingArea _actorDetectionArea;
    [Authored] BrixDialogue[] _tutorialDialogues = [];
    [Authored] RobotRadio _radio = new();
    [Authored] EventField<FollowTargetChangeArgs> _followTargetChange = new();
    [Authored] EventField<Transform> _endFollow = new();
    CancellationTokenSource? _cancellationTokenSource;
    IBlastrixMovementController? _frozenUnit;

    ItemKeyProvider SelfBase => _selfBase.Value;
    string SelectedBase => _selectedBase.Value;
    bool IsNeeded => SelfBase.GetCountInDefaultInventory() == 0 && SelectedBase != SelfBase.Key;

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
    }

    protected override void OnStop()
    {
        base.OnStop();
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

    async Task WaitUntilTutorialReadyToShowUp(IActor unit, CancellationToken token)
    {
        while (DS_Tutorial.GlobalSingle.AnyFocusedTutorial(TutorialRunStage.InGame)) await Wait.Frame.For(token);
        Disarm();
        DS_Tutorial.GlobalSingle.AddTutorial(TutorialName, TutorialRunStage.InGame, focusOnScreen: true);
        _frozenUnit = unit.GetDataSet<IBlastrixMovementController>();
        _frozenUnit.RequestFreezeMovement(TutorialName, true);
        if (!RobotRadio.IsNeeded)
        {
            _robot.sceneObject.SetActive(true);
            var isOnRight = unit.MovementTransform.Position.X > transform.Position.X;
            await _robot.ShowUp(unit, isOnRight ? StoryAIModel.Direction.Right : StoryAIModel.Direction.Left);
            Log.Info("Showed up");
        }
        _followTargetChange.Raise(this, new(transform, 0, 0));
        var dialogue = DS_DialogueSystem.GlobalSingle.RequestDialogue(_radio.Relay(_tutorialDialogues),
            _ => DS_DialogueSystem.GlobalSingle.CloseDialogue());
        while (!dialogue.IsDialogueSequenceEnded) await Wait.Frame.For(CancellationToken.None); // also if the unit is wrecked meanwhile
        LetGo();
        await _robot.Disappear(StoryAIModel.Direction.Right);
        _robot.OrNull()?.sceneObject.SetActive(false);
    }

    void LetGo()
    {
        if (_frozenUnit is null) return;
        GlobalDataSets.TryGetDataSet<DS_Tutorial>()?.RemoveTutorial(TutorialName);
        _endFollow.Raise(this, transform);
        _frozenUnit.RequestUnFreezeMovement(TutorialName);
        _frozenUnit = null;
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
