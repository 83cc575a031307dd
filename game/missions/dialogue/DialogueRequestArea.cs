namespace Blastrix;

/// <summary>Makes the robot speak when an actor enters the area while it is empty: the first time in a scene, later in a remark.</summary>
public class DialogueRequestArea : Component
{
    [Authored] ActorDetectingArea _detectingArea;
    [Authored] BrixDialogueRequest _dialogueRequest = new();
    [Authored] string _sceneName = "";
    /// <summary>The seconds until the robot speaks. The scene pauses the run, which must not happen in the middle of an explosion.</summary>
    [Authored] float _delay;

    protected override void WhenEnabled() => _detectingArea.onActorEnter += OnActorEnter;
    protected override void WhenDisabled() => _detectingArea.onActorEnter -= OnActorEnter;

    void OnActorEnter(IActor actor, Collider? collider)
    {
        if (_detectingArea.DetectedActors.Count == 1) StartRoutine(Speak());
    }

    IEnumerator Speak()
    {
        if (_delay > 0) yield return Wait.Seconds(_delay);
        if (GlobalDataSets.TryGetDataSet<DS_DialogueSystem>(out var dialogues))
            dialogues.PlayScene(new() { Name = _sceneName, Lines = _dialogueRequest.DialogueSequence });
    }
}
