namespace Blastrix;

/// <summary>The end of a map: the robot meets the first who gets here and says that the way goes no further.</summary>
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

    // The lock sleeps with its tile and begins again, so it must not stay registered or keep waiting.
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

    async Task Meet(IActor actor, CancellationToken token)
    {
        await AIModel.ShowUp(actor, StoryAIModel.Direction.Right);
        // The dialogue would replace the haul panel of a player who has gone home meanwhile.
        if (BrixGameStateProvider.IsPlayerReleased) await DialogueSequence(token);
        await AIModel.Disappear(StoryAIModel.Direction.Right);
    }

    async Task DialogueSequence(CancellationToken token)
    {
        var request = DialogueSystem.MakeRemark([BlockEndedDialogue]);
        await Wait.Until(() => request.IsDialogueSequenceEnded).For(token);
    }
}
