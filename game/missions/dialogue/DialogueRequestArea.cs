namespace Blastrix;

/// <summary>Makes the robot speak when an actor enters the area while it is empty: the first time in a scene, later in a remark.</summary>
public class DialogueRequestArea : Component
{
    [Authored] ActorDetectingArea _detectingArea;
    [Authored] BrixDialogueRequest _dialogueRequest = new();
    [Authored] string _sceneName = "";

    protected override void WhenEnabled() => _detectingArea.onActorEnter += OnActorEnter;
    protected override void WhenDisabled() => _detectingArea.onActorEnter -= OnActorEnter;

    void OnActorEnter(IActor actor, Collider? collider)
    {
        if (_detectingArea.DetectedActors.Count != 1 || !GlobalDataSets.TryGetDataSet<DS_DialogueSystem>(out var dialogues)) return;
        dialogues.PlayScene(new() { Name = _sceneName, Lines = _dialogueRequest.DialogueSequence });
    }
}
