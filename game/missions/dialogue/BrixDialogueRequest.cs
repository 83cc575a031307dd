namespace Blastrix;

/// <summary>A sequence of dialogue lines. The caller waits for the end, and then closes the dialogue or requests another one.</summary>
public class BrixDialogueRequest
{
    public BrixDialogue[] DialogueSequence = [];
    [RunTime] public Action<BrixDialogue>? OnDialogueEnd;
    /// <summary>Called when the player has read the last line, or when another request replaces this one.</summary>
    [RunTime] public Action<BrixDialogueRequest>? OnDialogueSequenceFinished;

    public BrixDialogueRequest() { }

    public BrixDialogueRequest(BrixDialogue[] sequence, Action<BrixDialogueRequest>? onFinished, Action<BrixDialogue>? onDialogueEnd) =>
        (DialogueSequence, OnDialogueSequenceFinished, OnDialogueEnd) = (sequence, onFinished, onDialogueEnd);

    public BrixDialogueRequest(BrixDialogue line, Action<BrixDialogueRequest>? onFinished, Action<BrixDialogue>? onDialogueEnd)
        : this([line], onFinished, onDialogueEnd) { }

    public int CurrentDialogueIndex { get; set; }
    /// <summary>Also true if the dialogue was closed early. In that case the callback is not called.</summary>
    public bool IsDialogueSequenceEnded { get; set; }

    /// <summary>Null past the last line.</summary>
    internal BrixDialogue? CurrentLine => DialogueSequence.ElementAtOrDefault(CurrentDialogueIndex);

    internal void Finish()
    {
        if (IsDialogueSequenceEnded) return;
        // Set first, because the callback may show this request again.
        IsDialogueSequenceEnded = true;
        OnDialogueSequenceFinished.InvokeSafe(this);
    }
}

/// <summary>One line of a dialogue.</summary>
public class BrixDialogue
{
    /// <summary>May contain rich text tags.</summary>
    public string DialogueText = "";
    /// <summary>The blueprint of the speaker's portrait, if there is one.</summary>
    public LoadableReferenceHandlerSceneObject DialogueImage = new();
    /// <summary>Called when the player moves past this line.</summary>
    [RunTime] public Action<BrixDialogue>? OnDialogueEnd;

    public SceneObject? DialogueImageInstance { get; set; }

    public void ClearDialogueImageInstance()
    {
        if (DialogueImageInstance.IsAlive()) DialogueImageInstance.Destroy();
        DialogueImageInstance = null;
    }
}
