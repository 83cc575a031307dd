namespace Blastrix;

/// <summary>Where all dialogues are requested and closed. Callers never touch the panel.</summary>
public class DS_DialogueSystem : DataSet<DS_DialogueSystem>
{
    public event Action<BrixDialogue?, BrixDialogue?>? onActiveDialogueChanged;
    public event Action<BrixDialogueRequest?, BrixDialogueRequest?>? onActiveDialogueRequestChanged;
    public event Action<BrixDialogueRequest>? onDialogueRequested;
    public event Action? onDialogueEndRequested;

    public BrixDialogue? ActiveDialogue
    {
        get;
        set
        {
            var old = field;
            field = value;
            if (old != value) onActiveDialogueChanged?.Invoke(old, value);
        }
    }

    /// <summary>The latest request; it stays after the dialogue has closed.</summary>
    public BrixDialogueRequest? ActiveDialogueRequest
    {
        get;
        set
        {
            var old = field;
            field = value;
            if (old != value) onActiveDialogueRequestChanged?.Invoke(old, value);
        }
    }

    public BrixDialogueRequest RequestDialogue(BrixDialogueRequest request)
    {
        request.IsDialogueSequenceEnded = false;
        onDialogueRequested?.Invoke(request);
        return request;
    }

    public BrixDialogueRequest RequestDialogue(
        BrixDialogue[] sequence, Action<BrixDialogueRequest>? onDialogueSequenceFinished = null, Action<BrixDialogue>? onDialogueEnd = null) =>
        RequestDialogue(new BrixDialogueRequest(sequence, onDialogueSequenceFinished, onDialogueEnd));

    public BrixDialogueRequest RequestDialogue(
        BrixDialogue line, Action<BrixDialogueRequest>? onDialogueSequenceFinished = null, Action<BrixDialogue>? onDialogueEnd = null) =>
        RequestDialogue([line], onDialogueSequenceFinished, onDialogueEnd);

    public void CloseDialogue() => onDialogueEndRequested?.Invoke();
}

public class MNF_DialogueSystem : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_DialogueSystem> _dialogueSystem = new();

    public override void OnInstallManifestData(IActor? actor) => _dialogueSystem.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_dialogueSystem];
}
