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

    /// <summary>The remarks that have not ended yet. The first one is being made.</summary>
    public Queue<BrixDialogueRequest> Remarks { get; } = [];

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

    /// <summary>
    /// Has somebody say something while the player plays on. It needs no press and must not be closed; it also ends, without its callback,
    /// if the player goes home before the last line.
    /// </summary>
    public BrixDialogueRequest MakeRemark(BrixDialogue[] lines, Action<BrixDialogueRequest>? onFinished = null)
    {
        var remark = new BrixDialogueRequest(lines, onFinished, null);
        Remarks.Enqueue(remark);
        return remark;
    }

    public void CloseDialogue() => onDialogueEndRequested?.Invoke();
}

public class MNF_DialogueSystem : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_DialogueSystem> _dialogueSystem = new();

    public override void OnInstallManifestData(IActor? actor) => _dialogueSystem.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_dialogueSystem];
}
