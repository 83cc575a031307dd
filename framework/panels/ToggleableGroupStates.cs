/*
 * States and buttons that act on panels and their groups from outside the group's controller.
 * ToggleableGroupLink changes the membership, and the group's events make a running controller
 * begin or stop the panels; the initialize and stop states work on the member actors directly and
 * finish at once. The senders only raise a request with fixed arguments and leave the decision to
 * whoever listens.
 */
namespace Norvane;

/// <summary>Adds extra panels to a group while this state runs.</summary>
[Toolkit]
public class ToggleableGroupLink : MonoStateComponent
{
    [Authored] List<SceneObject> _linked = [];
    [Authored, Resolved] DSGetter<ToggleableGroupDataSet> _toggleableGroup = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // Each panel needs an actor and an ID that the group does not hold yet; a duplicate makes
        // the dictionary's Add throw.
        foreach (var panel in _linked) _toggleableGroup.Required.AddToggleable(panel);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var panel in _linked) _toggleableGroup.Required.RemoveToggleable(panel);
    }
}

/// <summary>Initializes all panels of the given groups before they are begun.</summary>
[Toolkit]
public class State_InitializeToggleableGroups : MonoStateComponent
{
    [Authored] List<DSGetter<ToggleableGroupDataSet>> _groupDatas = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var getter in _groupDatas)
            foreach (var panel in getter.GetDataSet(Actor)!.ToggleableMap.Values.ToArray())
            {
                // Set before initializing; when a group's controller later begins the panel, it
                // replaces this with its own actor.
                panel.UserActor = Actor;
                panel.InitializeIfNot();
            }
        FinishIfNot();
    }
}

/// <summary>Stops all panels of the given groups. A group forgets its open panel even if stopping did not close it.</summary>
[Toolkit]
public class State_StopToggleableGroups : MonoStateComponent
{
    [Authored] List<DSGetter<ToggleableGroupDataSet>> _groupDatas = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var getter in _groupDatas)
        {
            var group = getter.GetDataSet(Actor)!;
            foreach (var panel in group.ToggleableMap.Values.ToArray())
            {
                panel.StopIfNot();
                // Only a panel that still reports itself open is handled here; if the stop closed
                // it, the controller clears Opened in OnClosing or Reconcile.
                if (group.Opened == panel && panel.IsInitialized && panel.TryGetDataSet<DS_IToggleable>() is { IsOpeningOrOpened: true })
                    group.Opened = null;
            }
        }
        FinishIfNot();
    }
}

public class OnEnterSendToggleableRequestEvent : MonoStateComponent
{
    [Authored] EventField<ToggleableRequestArgs> _eventToSend = new();
    [Authored] ToggleableRequestArgs _args;

    protected override void OnEnter()
    {
        base.OnEnter();
        _eventToSend.Raise(Actor, _args);
        FinishIfNot();
    }
}

[Toolkit]
public class OnExitSendToggleableRequestEvent : MonoStateComponent
{
    [Authored] EventField<ToggleableRequestArgs> _eventToSend = new();
    [Authored] ToggleableRequestArgs _args;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Finishing is separate from exiting here: the request goes out only in OnExit.
        FinishIfNot();
    }

    protected override void OnExit()
    {
        _eventToSend.Raise(Actor, _args);
        base.OnExit();
    }
}

/// <summary>A button that sends a panel request to the groups.</summary>
public class TarvosButtonToggleableRequestEventSender : ButtonEventSender
{
    [Authored] EventField<ToggleableRequestArgs> _eventToSend = new();
    [Authored] ToggleableRequestArgs _args;

    protected override void OnClicked() => _eventToSend.Raise(Actor, _args);
}

/// <summary>A button that opens and closes the panel of its own actor.</summary>
[Toolkit]
public class TarvosButtonSimpleToggleableController : ButtonEventSender
{
    [Authored] DSGetter<ToggleableDataSet> _toggleableDataset = new();
    [Authored] bool _open;
    [Authored] bool _close;
    [Authored] bool _toggle;

    protected override void OnActorBegin()
    {
        _toggleableDataset.GetDataSet(Actor);
        base.OnActorBegin();
    }

    protected override void OnClicked()
    {
        var panel = _toggleableDataset.Required;
        // _toggle overrides the other two flags, and _open wins over _close. Toggling a closing
        // panel opens it, since it is neither opening nor opened.
        if (_toggle ? !panel.IsOpeningOrOpened : _open) panel.OpenIfNot(default);
        else if (_toggle || _close) panel.CloseIfNot(default);
    }
}
