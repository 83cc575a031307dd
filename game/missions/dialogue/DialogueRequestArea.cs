namespace Blastrix;

/// <summary>Requests a remark when an actor enters the area while it is empty.</summary>
public class DialogueRequestArea : Component
{
    [Authored] ActorDetectingArea _detectingArea;
    [Authored] BrixDialogueRequest _dialogueRequest = new();

    protected override void WhenEnabled() => _detectingArea.onActorEnter += OnActorEnter;
    protected override void WhenDisabled() => _detectingArea.onActorEnter -= OnActorEnter;

    void OnActorEnter(IActor actor, Collider? collider)
    {
        if (_detectingArea.DetectedActors.Count != 1 || !GlobalDataSets.TryGetDataSet<DS_DialogueSystem>(out var dialogues)) return;
        dialogues.MakeRemark(_dialogueRequest.DialogueSequence);
    }
}
