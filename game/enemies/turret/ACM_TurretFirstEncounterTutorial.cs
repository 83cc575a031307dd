namespace Blastrix;

/// <summary>Has the robot introduce the first turret that the player meets, with the camera on it.</summary>
public class ACM_TurretFirstEncounterTutorial : ActorBehaviour
{
    public const string TutorialName = "TurretFirstEncounterTutorial";

    [Authored] EventField<FollowTargetChangeArgs> _followTargetChange = new();
    [Authored] EventField<Transform> _returnToDefaultTarget = new();
    [Authored] BrixDialogue[] _dialogueSequence = [];
    [Authored] ActorDetectingArea _detectingArea;
    BrixDialogueRequest? _showing;

    static DS_TutorialPersistent Persistent => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
    static bool IsShown => Persistent.DynamicTutorialsShown.Contains(TutorialName);

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        if (IsShown) return;
        _detectingArea.onActorEnter += OnActorEnter;
        if (_detectingArea.DetectedActors.FirstOrDefault() is { } unit) OnActorEnter(unit, null);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _detectingArea.onActorEnter -= OnActorEnter;
        End();
    }

    void OnActorEnter(IActor unit, Collider? collider)
    {
        if (GlobalDataSets.GetDataSet<DS_Tutorial>().AnyFocusedTutorial(TutorialRunStage.InGame)) return;
        _detectingArea.onActorEnter -= OnActorEnter;
        if (IsShown) return;
        Persistent.DynamicTutorialsShown.Add(TutorialName);
        Persistent.SaveData(null);
        _followTargetChange.Raise(Actor, new(Actor.MovementTransform, 0, 0));
        _showing = DS_DialogueSystem.GlobalSingle.RequestDialogue(_dialogueSequence, _ => End(closes: true));
        RegisterUpdate(UpdateMode.Update, EndIfCutShort);
    }

    // A dialogue that is closed from outside does not call back.
    void EndIfCutShort()
    {
        if (_showing is not null && (_showing.IsDialogueSequenceEnded || !BrixGameStateProvider.IsPlayerReleased)) End();
    }

    void End(bool closes = false)
    {
        if (_showing is not { } request) return;
        _showing = null;
        if ((closes || !request.IsDialogueSequenceEnded) && GlobalDataSets.TryGetDataSet<DS_DialogueSystem>(out var dialogues))
            dialogues.CloseDialogue();
        _returnToDefaultTarget.Raise(Actor, Actor.MovementTransform);
    }
}
