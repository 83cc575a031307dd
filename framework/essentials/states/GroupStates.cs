/*
 * Puts an actor into a keyed group and takes it out again, either for the span of the state or
 * depending on tags. Both states resolve the actor on entry and keep it in a field for exit. The
 * tag-based one evaluates again on tag changes, and its own flag decides whether the group has to
 * be touched.
 */
namespace Norvane;

/// <summary>Keeps an actor in a group while the state runs.</summary>
public class State_AddToGroupWhileRunning : MonoStateComponent
{
    [Authored] DSContextAddress _contextAddress = new();
    [Authored] GenericKey _groupKey;
    [Authored] bool _removeFromGroupOnExit = true;
    [Authored] bool _doContainsCheck;
    IActor? _groupAddedActor;

    protected override void OnEnter()
    {
        base.OnEnter();
        _groupAddedActor = _contextAddress.GetAddressMain(Actor) as IActor;
        if (_doContainsCheck && ActorUtility.GetOrCreateActorGroupList(_groupKey.ID).MainList.Contains(_groupAddedActor!)) return;
        ActorUtility.AddToGroup(_groupKey.ID, _groupAddedActor!);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_removeFromGroupOnExit) ActorUtility.RemoveFromGroup(_groupKey.ID, _groupAddedActor!);
    }
}

/// <summary>Keeps an actor in a group while an actor, which may be the same one, has all of the given tags.</summary>
[Toolkit]
public class State_AddToGroupIfTags : MonoStateComponent
{
    [Authored] DSContextAddress _tagActorAddress = new();
    [Authored] DSContextAddress _groupAddedActorAddress = new();
    [Authored] KeySet _mustExistTags = new();
    [Authored] GenericKey _groupKey;
    [Authored] bool _removeFromGroupOnExit = true;
    ITagOwner _tagOwner = null!;
    IActor? _groupAddedActor;
    /// <summary>
    /// Records what this state last did; the group itself is not queried.
    /// </summary>
    bool _wasAddedToGroup;

    protected override void OnEnter()
    {
        base.OnEnter();
        _groupAddedActor = _groupAddedActorAddress.GetAddressMain(Actor) as IActor;
        _tagOwner = (ITagOwner)_tagActorAddress.GetAddressMain(Actor)!;
        _tagOwner.onTagsChanged += OnTagsChanged;
        UntilExit(() => _tagOwner.onTagsChanged -= OnTagsChanged);
        // Tags present before the subscription raise no event here, so the first check is made
        // directly.
        Evaluate();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_removeFromGroupOnExit) SetMember(false);
    }

    void OnTagsChanged(ITagOwner owner, string tag)
    {
        if (_mustExistTags.Contains(tag)) Evaluate();
    }

    void Evaluate()
    {
        // Starts true, so an empty tag set makes the actor a member at once. With two tags of
        // which the first is missing, the second is not looked up.
        var hasAll = true;
        for (var i = 0; i < _mustExistTags.Count && hasAll; i++) hasAll = _tagOwner.ContainsTag(_mustExistTags[i]);
        SetMember(hasAll);
    }

    void SetMember(bool isMember)
    {
        // Tag changes that leave the result the same stop here, so adding and removing strictly
        // alternate.
        if (_wasAddedToGroup == isMember) return;
        _wasAddedToGroup = isMember;
        if (isMember) ActorUtility.AddToGroup(_groupKey.ID, _groupAddedActor!);
        else ActorUtility.RemoveFromGroup(_groupKey.ID, _groupAddedActor!);
    }
}
