namespace Blastrix;

/// <summary>The end of a map: the robot appears and says that the way ends here.</summary>
public class BottomLockController : CoreActor
{
    [Authored] Trigger2DFilter _entranceFilter;
    [Authored] DSGetter<DS_DialogueSystem> _dialogueSystem = DSGetter<DS_DialogueSystem>.SingleGlobal();
    public StoryAIModel AIModel;
    public BrixDialogue BlockEndedDialogue = new();

    CancellationTokenSource? _visit;

    public DS_DialogueSystem DialogueSystem => _dialogueSystem.Required;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _dialogueSystem.GetDataSet(this);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _entranceFilter.Register(OnEntrance);
    }

    // The lock is stopped with its tile and begins again, so it must not stay subscribed or keep waiting.
    protected override void OnStop()
    {
        base.OnStop();
        _entranceFilter.Unregister(OnEntrance);
        _visit?.Cancel();
    }

    void OnEntrance(Collider collider, IActor? actor)
    {
        _entranceFilter.Unregister(OnEntrance);
        Meet(actor!, (_visit = new()).Token).Forget(this);
    }

    async Task Meet(IActor unit, CancellationToken token)
    {
        await AIModel.ShowUp(unit, StoryAIModel.Direction.Right);
        var request = DialogueSystem.RequestDialogue(BlockEndedDialogue);
        try { await Wait.Until(() => request.IsDialogueSequenceEnded).For(token); }
        finally { DialogueSystem.CloseDialogue(); }
        await AIModel.Disappear(StoryAIModel.Direction.Right);
    }
}
