namespace Blastrix;

/// <summary>Requests a dialogue when an actor enters the area while it is empty.</summary>
public class DialogueRequestArea : Component
{
    [Authored] ActorDetectingArea _detectingArea;
    [Authored] BrixDialogueRequest _dialogueRequest = new();
    [Authored] bool _closeDialogueOnEnd = true;

    protected override void WhenEnabled() => _detectingArea.onActorEnter += OnActorEnter;
    protected override void WhenDisabled() => _detectingArea.onActorEnter -= OnActorEnter;

    void OnActorEnter(IActor actor, Collider? collider)
    {
        if (_detectingArea.DetectedActors.Count != 1 || !GlobalDataSets.TryGetDataSet<DS_DialogueSystem>(out var dialogues)) return;
        _dialogueRequest.CurrentDialogueIndex = 0;
        _dialogueRequest.OnDialogueSequenceFinished = OnFinished;
        dialogues.RequestDialogue(_dialogueRequest);
    }

    void OnFinished(BrixDialogueRequest request)
    {
        if (_closeDialogueOnEnd) GlobalDataSets.TryGetDataSet<DS_DialogueSystem>()?.CloseDialogue();
    }
}
