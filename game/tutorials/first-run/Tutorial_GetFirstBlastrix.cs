namespace Blastrix;

/// <summary>
/// The first proper unit, which is found in the ground. The player's unit is frozen beside it while it is assembled, and then gets its
/// skin.
/// </summary>
public class Tutorial_GetFirstBlastrix : State_FoundShell
{
    const string TutorialName = "MoveAndDig_GetFirstBlastrix", FreezeRequest = "Tutorial";
    const float FollowSpeed = 10, TurnSpeed = 5, SnapDistance = 0.02f;

    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<string> _selectedBlastrix = DSVarGetter<string>.SingleGlobal();
    [Authored] EventField<ExplosionSignalArgs> _explosion = new();
    [Authored] SceneObject _lesson;
    [Authored] Transform _playerPosition;
    /// <summary>The radius of the hole that opens around the frozen unit.</summary>
    [Authored] float _clearingRadius = 1.2f;
    IActor? _heldPlayer;

    protected override void OnEnter()
    {
        // If the game was closed before the next stage, the unit has to be found again.
        GlobalDataSets.GetDataSet<DS_UnlockedEquipments>().UnlockedEquipments.Remove(Item.MinimizedKey);
        base.OnEnter();
        _lesson.SetActive(true);
        DS_Tutorial.GlobalSingle.AddTutorial(TutorialName, TutorialRunStage.InGame, focusOnScreen: false);
    }

    protected override void OnExit()
    {
        base.OnExit();
        EndLesson();
    }

    protected override void OnTrigger(Collider collider, IActor? actor)
    {
        var player = _heldPlayer = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        player.Hold(Actor, FreezeRequest);
        _explosion.Raise(Actor,
            new(_playerPosition.Position, _clearingRadius, 0, Color.White, 0, null, 0, isUrgent: true, deformTerrainOnly: true));
        _lesson.SetActive(false);
        StartRoutine(Hold(player.MovementTransform));
        base.OnTrigger(collider, actor);
    }

    protected override void OnTimelineStopped(TimelineDirector timeline)
    {
        var (progress, skin, found) = (_tutorialPersistent.Required, _selectedBlastrix, Item);
        base.OnTimelineStopped(timeline);
        EndLesson();
        skin.Value = found.Key;
        if (progress.InitialStage == InitialTutorialStage.MoveAndDig) progress.InitialStage = InitialTutorialStage.OutOfBomb;
    }

    IEnumerator Hold(Transform unit)
    {
        for (var isSnapped = false; ;)
        {
            var (from, to) = (unit.Position, _playerPosition.Position);
            unit.Position = isSnapped ? to : Vector3.Lerp(from, to, (Clock.Delta * FollowSpeed).Clamp01());
            unit.Rotation = Quaternion.Lerp(unit.Rotation, _playerPosition.Rotation, (Clock.Delta * TurnSpeed).Clamp01());
            isSnapped |= Vector3.Distance(from, to) < SnapDistance;
            yield return Wait.Frame;
        }
    }

    void EndLesson()
    {
        StopAllRoutines();
        _lesson.OrNull()?.SetActive(false);
        GlobalDataSets.TryGetDataSet<DS_Tutorial>()?.RemoveTutorial(TutorialName);
        _heldPlayer?.LetGo(Actor, FreezeRequest);
        _heldPlayer = null;
    }
}
