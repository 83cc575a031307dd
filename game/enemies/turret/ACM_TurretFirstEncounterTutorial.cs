/*
 * Plays a dialogue once, when a unit enters the area of a turret that still has health, and has
 * the camera event target that turret meanwhile. The persistent set of shown tutorials is shared
 * by all turrets, so the first to explain itself silences the others. OnDialogueFinished closes
 * the dialogue and raises the return event.
 */
namespace Blastrix;

/// <summary>Makes the robot explain the first turret that the player meets.</summary>
public class ACM_TurretFirstEncounterTutorial : ActorBehaviour
{
    public const string TutorialName = "TurretFirstEncounterTutorial";

    [Authored] EventField<FollowTargetChangeArgs> _followTargetChange = new();
    [Authored] EventField<Transform> _returnToDefaultTarget = new();
    [Authored] BrixDialogue[] _dialogueSequence = [];
    [Authored] ActorDetectingArea _detectingArea;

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
    }

    void OnActorEnter(IActor unit, Collider? collider)
    {
        // A bomb may have destroyed it before the unit arrived.
        if (Actor.GetDataSet<INumericAttribute>().Current <= 0) return;
        // Returns while still subscribed, so a later entry can try again.
        if (DS_Tutorial.GlobalSingle.AnyFocusedTutorial(TutorialRunStage.InGame)) return;
        _detectingArea.onActorEnter -= OnActorEnter;
        // Checked again because another turret may have shown it since this one started.
        if (IsShown) return;
        // Recorded and saved before the dialogue starts, so breaking it off doesn't bring it back.
        Persistent.DynamicTutorialsShown.Add(TutorialName);
        Persistent.SaveData(null);
        _followTargetChange.Raise(Actor, new(Actor.transform, 0, 0));
        DS_DialogueSystem.GlobalSingle.RequestDialogue(_dialogueSequence, OnDialogueFinished);
    }

    void OnDialogueFinished(BrixDialogueRequest request)
    {
        DS_DialogueSystem.GlobalSingle.CloseDialogue();
        _returnToDefaultTarget.Raise(Actor, Actor.transform);
    }
}
