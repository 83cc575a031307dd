namespace Blastrix;

/// <summary>Requests and closes all dialogues. Callers never access the panel.</summary>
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

    /// <summary>The latest request. It remains set after the dialogue has closed.</summary>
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

    /// <summary>The remarks that have not ended yet. The first one is being shown.</summary>
    public Queue<BrixDialogueRequest> Remarks { get; } = [];

    public BrixDialogueRequest RequestDialogue(BrixDialogueRequest request)
    {
        request.IsDialogueSequenceEnded = false;
        onDialogueRequested?.Invoke(request);
        return request;
    }

    public BrixDialogueRequest RequestDialogue(
        BrixDialogue[] sequence, Action<BrixDialogueRequest>? onDialogueSequenceFinished = null,
        Action<BrixDialogue>? onDialogueEnd = null) =>
        RequestDialogue(new BrixDialogueRequest(sequence, onDialogueSequenceFinished, onDialogueEnd));

    public BrixDialogueRequest RequestDialogue(
        BrixDialogue line, Action<BrixDialogueRequest>? onDialogueSequenceFinished = null, Action<BrixDialogue>? onDialogueEnd = null) =>
        RequestDialogue([line], onDialogueSequenceFinished, onDialogueEnd);

    /// <summary>
    /// Shows a remark, during which the player continues to play. It needs no click. It ends without calling the callback if the player
    /// goes home before the last line, or if the caller sets <see cref="BrixDialogueRequest.IsDialogueSequenceEnded"/>.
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
