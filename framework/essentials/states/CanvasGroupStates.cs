/*
 * Writes alpha and input flags to canvas groups, on entry in one state and on each event in the
 * other. Both go through the shared extension method at the end, which computes every new value
 * from the group's current one. The event-driven state also covers groups held in variables and
 * the parent group flag.
 */
namespace Norvane;

/// <summary>Changes the alpha and input settings of canvas groups on entry. Values that are not marked stay as they are.</summary>
[Toolkit]
public class OnEnterSetValuesCanvasGroupList : MonoStateComponent
{
    [Authored] List<CanvasGroup> _canvasGroups = [];
    [Authored] ChangeableArgument<bool> _isInteractable;
    [Authored] ChangeableArgument<float> _alpha;
    [Authored] ChangeableArgument<bool> _blocksRaycast;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var group in _canvasGroups) group.Apply(_isInteractable, _alpha, _blocksRaycast);
    }
}

/// <summary>Does this on an event, also for groups in variables.</summary>
public class OnEventSetValuesCanvasGroupList : MonoStateComponent
{
    [Authored] EventField _event = new();
    [Authored] List<CanvasGroup> _canvasGroups = [];
    [Authored] NorqDataSetGetterList<IVar<CanvasGroup>> _canvasGroupsList = new();
    [Authored] ChangeableArgument<bool> _isInteractable;
    [Authored] ChangeableArgument<float> _alpha;
    [Authored] ChangeableArgument<bool> _blocksRaycast;
    [Authored] ChangeableArgument<bool> _ignoreParentGroups;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Looked up before registering, so that OnEvent has its variables; the variables
        // themselves are read anew at each event.
        _canvasGroupsList.GetDataSet(Actor);
        RegisterToEventField(_event, OnEvent);
    }

    void OnEvent(EventArgs args)
    {
        foreach (var group in _canvasGroups) Apply(group);
        foreach (var getter in _canvasGroupsList.List) Apply(getter.Required.Value);
    }

    void Apply(CanvasGroup group)
    {
        group.Apply(_isInteractable, _alpha, _blocksRaycast);
        group.IgnoresParentGroups = _ignoreParentGroups.Get(group.IgnoresParentGroups);
    }
}

static class CanvasGroupChanges
{
    /// <summary>
    /// The current value is passed in as the fallback, so an unmarked alpha on a group at 0.4 just
    /// writes 0.4 back.
    /// </summary>
    public static void Apply(this CanvasGroup group, ChangeableArgument<bool> isInteractable, ChangeableArgument<float> alpha,
        ChangeableArgument<bool> blocksRaycast)
    {
        group.IsInteractable = isInteractable.Get(group.IsInteractable);
        group.Alpha = alpha.Get(group.Alpha);
        group.BlocksInput = blocksRaycast.Get(group.BlocksInput);
    }
}
