namespace Norvane;

/// <summary>Gives another context some tags until the state exits, even if it had them before.</summary>
[Toolkit]
public class ApplyTagsToContextActorWhileRunning : MonoStateComponent
{
    [Authored] DSContextAddress _address = new();
    [Authored] List<GenericKey> _appliedTags = [];
    [Authored] bool _doNotRemoveOnExit;
    ITagOwner? _target;

    protected override void OnEnter()
    {
        base.OnEnter();
        _target = _address.GetAddressMain(Actor) as ITagOwner;
        if (_target is null) return;
        foreach (var key in _appliedTags)
        {
            var isKnown = _target.ContainsTag(key.ID);
            Log.Info(isKnown ? $"Tag Already Exists = {key.ID} in {User.name}" : $"Tag Added = {key.ID} to {User.name}");
            if (!isKnown) _target.AddTag(key.ID);
        }
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (!_doNotRemoveOnExit && _target.IsAlive()) _target.RemoveTags(_appliedTags);
        _target = null;
    }

    IActor User => Actor.UserActor ?? Actor;
}

/// <summary>Gives the user some tags until this actor finishes or is cancelled. They stay if the state exits before.</summary>
public class ApplyTagsToUserActorWhileRunning : MonoStateComponent
{
    [Authored] List<GenericKey> _appliedTags = [];
    [Authored] bool _doNotRemoveOnExit;

    protected override void OnEnter()
    {
        base.OnEnter();
        User.AddTags(_appliedTags);
        Actor.onActorCancelOrFinish += OnCancelOrFinish;
        UntilExit(() => Actor.onActorCancelOrFinish -= OnCancelOrFinish);
    }

    void OnCancelOrFinish(UsableActorEventArgs args)
    {
        if (!_doNotRemoveOnExit) User.RemoveTags(_appliedTags);
    }

    ITagOwner? User => (Actor.UserActor ?? Actor) as ITagOwner;
}

/// <summary>Gives an actor some tags at a moment of this actor's animation.</summary>
[Toolkit]
public class TarvosAddTagsOnMoment : InitializedMonoStateComponent
{
    [Authored] string _addMomentID = "";
    [Authored, Resolved] DSGetter<IAnimationMomentHolder> _momentHolder = new();
    [Authored] ContextAddress _mainAddress = new();
    [Authored] List<GenericKey> _addedTags = [];
    [Authored] bool _removeAddedTagsOnExit;

    protected override void OnInitialize(ISOPool? pool) { }

    protected override void OnEnter()
    {
        base.OnEnter();
        var moment = _momentHolder.Required.GetMoment(_addMomentID);
        moment.onMomentPassed += OnAddMoment;
        UntilExit(() => moment.onMomentPassed -= OnAddMoment);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_removeAddedTagsOnExit) Target.RemoveTags(_addedTags);
    }

    void OnAddMoment(AnimPlayMoment moment) => Target.AddTags(_addedTags);

    ITagOwner? Target => _mainAddress.GetAddressMain(Actor) as ITagOwner;
}

/// <summary>Gives the actor some tags while an attribute is above its minimum.</summary>
public class TarvosAddTagWhenAttributeNotMinimumState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _attribute = new();
    [Authored] List<GenericKey> _tags = [];
    [Authored] bool _removeOnExit;

    public NumericAttributeDataSet Attribute => _attribute.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        var attribute = Attribute;
        if (!attribute.IsMinimum) Owner.AddTags(_tags);
        attribute.onCurrentChanged += OnMinimumReached;
        UntilExit(() => attribute.onCurrentChanged -= OnMinimumReached);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_removeOnExit) Owner.RemoveTags(_tags);
    }

    void OnMinimumReached(IActor? actor, float old, float now)
    {
        if (Attribute.IsMinimum) Owner.RemoveTags(_tags);
        else Owner.AddTags(_tags);
    }

    ITagOwner? Owner => Actor as ITagOwner;
}

/// <summary>Gives an actor some tags until the state exits, even if it had them before.</summary>
public class TarvosOnEnterAddTagsToMain : MonoStateComponent
{
    [Authored] bool _removeOnExit = true;
    [Authored] List<GenericKey> _tags = [];
    [Authored] ContextAddress _mainAddress = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        Target.AddTags(_tags);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_removeOnExit) Target.RemoveTags(_tags);
    }

    ITagOwner? Target => _mainAddress.GetAddressMain(Actor) as ITagOwner;
}

/// <summary>
/// Takes some tags from the actor until the state exits. Then it gets all of them, even those that it did not have before.
/// </summary>
[Toolkit]
public class TarvosOnEnterRemoveTagsToMain : MonoStateComponent
{
    [Authored] bool _addOnExit = true;
    [Authored] List<GenericKey> _tags = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        (Actor as ITagOwner).RemoveTags(_tags);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_addOnExit) (Actor as ITagOwner).AddTags(_tags);
    }
}

/// <summary>Gives a context some tags during a window of this actor's animation.</summary>
public class State_WhileWindowMaintainTags : MonoStateComponent
{
    [Authored] string _windowID = "";
    [Authored] DSContextAddress _contextAddress = new();
    [Authored] List<GenericKey> _tags = [];
    [Authored, Resolved] DSGetter<IAnimationMomentHolder> _momentHolder = new();
    ITagOwner? _registeredActor;

    protected override void OnGetData()
    {
        base.OnGetData();
        _registeredActor = _contextAddress.GetAddressMain(Actor) as ITagOwner;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var window = _momentHolder.Required.GetWindow(_windowID);
        window.onStartMoment += OnWindowStart;
        window.onEndMoment += OnWindowEnd;
        UntilExit(() =>
        {
            OnWindowEnd(window);
            window.onStartMoment -= OnWindowStart;
            window.onEndMoment -= OnWindowEnd;
        });
        if (window.IsOpen) OnWindowStart(window);
    }

    void OnWindowStart(MomentWindow window) => _registeredActor.AddTags(_tags);
    void OnWindowEnd(MomentWindow window) => _registeredActor.RemoveTags(_tags);
}

static class TagListExtensions
{
    /// <summary>Adds the tags that are missing. Does nothing if there is no owner.</summary>
    public static void AddTags(this ITagOwner? owner, List<GenericKey> tags)
    {
        if (!owner.IsAlive()) return;
        foreach (var tag in tags)
            if (!owner.ContainsTag(tag.ID)) owner.AddTag(tag.ID);
    }

    public static void RemoveTags(this ITagOwner? owner, List<GenericKey> tags)
    {
        if (!owner.IsAlive()) return;
        foreach (var tag in tags)
            if (owner.ContainsTag(tag.ID)) owner.RemoveTag(tag.ID);
    }
}
