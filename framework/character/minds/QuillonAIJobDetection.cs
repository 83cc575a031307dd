namespace Norvane;

/// <summary>
/// Lists the quest givers and the enemies around an actor. Other components decide whether one counts, by answering an event when it comes
/// near.
/// </summary>
public class QuillonAIJobDetection : MonoStateComponent
{
    [Authored] TriggerDetector _detector;
    /// <summary>The engine tag of a quest giver's collider. All others are enemies.</summary>
    [Authored] string _questGOTag = "";
    [Authored, Resolved] DSGetter<ListDataSet<IActor>> _detectedQuests = new();
    [Authored, Resolved] DSGetter<ListDataSet<IActor>> _detectedHostiles = new();
    [Authored] ReturnEventField<IActor, bool> _canDetectQuest = new();
    [Authored] ReturnEventField<IActor, bool> _canDetectHostile = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _detector.onTriggerEnter += OnTriggerDetectorEnter;
        _detector.onTriggerExit += OnTriggerDetectorExit;
        UntilExit(() =>
        {
            _detector.onTriggerEnter -= OnTriggerDetectorEnter;
            _detector.onTriggerExit -= OnTriggerDetectorExit;
        });
    }

    void OnTriggerDetectorEnter(Collider3D other)
    {
        if (!other.GetFinalPointedColliderOwner(out var owner, out _)) return;
        var isQuest = other.sceneObject.Tag == _questGOTag;
        if ((isQuest ? _canDetectQuest : _canDetectHostile).Raise(Actor, owner))
            (isQuest ? _detectedQuests : _detectedHostiles).Required.Add(owner);
    }

    // Does not ask again whether the actor counts: one that has left must be removed in any case.
    void OnTriggerDetectorExit(Collider3D other)
    {
        if (!other.GetFinalPointedColliderOwner(out var owner, out _)) return;
        var (quests, hostiles) = (_detectedQuests.Required, _detectedHostiles.Required);
        var isQuest = other.sceneObject.Tag == _questGOTag;
        if ((isQuest ? quests : hostiles).Contains(owner)) (isQuest ? quests : hostiles).Remove(owner);
        else if ((isQuest ? hostiles : quests).Contains(owner)) (isQuest ? hostiles : quests).Remove(owner);
    }
}

/// <summary>Runs an actor's current job. Quests come before enemies, and without either it is idle.</summary>
public class QuillonAIJobFSM : MoldedStateMachineComponent
{
    [Authored] NorqTagChecker _hasHostileCheck;
    [Authored] NorqTagChecker _hasQuestCheck;
    [Authored] StateField _idle = new();
    [Authored] StateField _hostile = new();
    [Authored] StateField _quest = new();

    public bool HasHostile => _hasHostileCheck.ContainsTag(Actor);
    public bool HasQuest => _hasQuestCheck.ContainsTag(Actor);

    protected override StateField InitialState => _idle;

    protected override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_idle, () => !HasHostile && !HasQuest);
        AddAnyCallbackTransition(_hostile, () => HasHostile && !HasQuest);
        AddAnyCallbackTransition(_quest, () => HasQuest);
    }
}
