/*
 * Turns request events into open and close commands on the group's members. On enter the members
 * are begun and their status events followed; from then on the group's Opened, Opening and Closing
 * data is updated mainly by those callbacks, and the request handlers only read it to decide what
 * to command. Since a command runs the callbacks before it returns, handlers copy the data they
 * still need afterwards. A request that has to wait is parked in one of the group's waiting
 * properties, and OnClosed opens it when a member has closed.
 */
namespace Norvane;

/// <summary>
/// Runs a group of panels: begins the members, tracks their status, and handles open and close requests. Requests take effect
/// synchronously.
/// </summary>
public class ToggleableGroupControlState : MonoStateComponent
{
    const int LongestHistory = 5;

    // Received on this state's actor. Requests without a panel ID apply to the open panel.
    [Authored] EventField _openPrevious = new();
    [Authored] EventField<ToggleableRequestArgs> _openPreviousToggleable = new();
    [Authored] EventField<ToggleableRequestArgs> _openRequest = new();
    [Authored] EventField<ToggleableRequestArgs> _openImmediateRequest = new();
    [Authored] EventField _closeRequest = new();
    [Authored] EventField<ToggleableRequestArgs> _closeRequestToggleable = new();
    [Authored] EventField _closeImmediateRequest = new();
    [Authored] EventField<ToggleableRequestArgs> _closeImmediateRequestToggleable = new();
    [Authored] EventField<ToggleableRequestArgs> _toggleRequest = new();

    // Raised on the member that should open or close.
    [Authored] EventField _openCommand = new();
    [Authored] EventField _closeCommand = new();

    [Authored, Resolved] DSGetter<ToggleableGroupDataSet> _groupData = new();
    [Authored] DSGetter<DS_IToggleable> _toggleableData = new();
    /// <summary>
    /// When false, the panels outlive this state and may change unheard; Reconcile brings the
    /// group's data up to date at the exit and, unless the first member is opened, at the next
    /// enter.
    /// </summary>
    [Authored] bool _stopPanelsOnExit = true;
    [Authored] bool _log;

    ToggleableGroupDataSet _group = null!;

    public ToggleableGroupDataSet GroupData => _group;

    /// <summary>Requests a panel by its object, for testing.</summary>
    public void TestRequestOpen(SceneObject toggleable) =>
        _openRequest.Raise(Actor, new(toggleable.GetComponent<IIDDefiner>()!.ID, null, OtherToggleableGroupHandling.WaitForOtherDisappear));

    protected override void OnGetData()
    {
        base.OnGetData();
        _group = _groupData.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // Subscribe before beginning the members: BeginMembers walks a copy of the list, so a
        // panel added meanwhile is begun only through this event.
        _group.onAddedToggleable += OnMemberAdded;
        _group.onRemoveToggleable += OnMemberRemoved;
        // A request left over from an earlier run would otherwise open when the first member
        // closes.
        _group.WaitingForOpening = _group.WaitingForImmediateOpening = null;
        BeginMembers();
        if (!_group.OpenFirstMemberAtEnter) Reconcile();

        RegisterToEventField(_openPrevious, OnOpenPrevious);
        RegisterToEventField(_openPreviousToggleable, OnOpenPreviousOf);
        RegisterToEventField(_openRequest, OnOpenRequested);
        RegisterToEventField(_openImmediateRequest, OnOpenImmediateRequested);
        RegisterToEventField(_closeRequest, OnCloseCurrentRequested);
        RegisterToEventField(_closeRequestToggleable, OnCloseRequested);
        RegisterToEventField(_closeImmediateRequest, OnCloseCurrentImmediateRequested);
        RegisterToEventField(_closeImmediateRequestToggleable, OnCloseImmediateRequested);
        RegisterToEventField(_toggleRequest, OnToggleRequested);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var member in _group.Toggleables.ToArray())
        {
            if (member.GetComponent<IActor>() is not { } actor) continue;
            // Unfollow before stopping, so the callbacks do not record the stop as closings in the
            // history. Reconcile below reads the resulting status instead.
            Follow(actor, false);
            if (_stopPanelsOnExit) actor.StopIfNot();
        }
        Reconcile();
        _group.onAddedToggleable -= OnMemberAdded;
        _group.onRemoveToggleable -= OnMemberRemoved;
    }

    // Begins the members in order. If the first one is to be open, each of the others is closed before the next begins.
    void BeginMembers()
    {
        var isFirst = true;
        foreach (var member in _group.Toggleables.ToArray())
        {
            // Beginning one member can remove a later one, which the copied list still holds. A
            // member without an actor does not count as the first.
            if (member.GetComponent<IActor>() is not { } actor || !_group.Toggleables.Contains(member)) continue;
            Begin(actor);
            if (!_group.OpenFirstMemberAtEnter) continue;
            if (isFirst)
            {
                Open(actor);
                // Set without waiting for onOpened, so the first member already counts as the open
                // one while its animation runs.
                _group.Opened = actor;
            }
            else CloseImmediately(actor);
            isFirst = false;
        }
    }

    void Begin(IActor member)
    {
        member.UserActor = Actor;
        member.InitializeIfNot();
        member.BeginIfNot();
        // Follow comes last, so status changes raised while the member begins for the first time
        // do not run the group's callbacks.
        Follow(member, true);
    }

    /// <summary>Catches up with status changes that happened while this state was not listening.</summary>
    void Reconcile()
    {
        // These patterns also match a missing panel, so a member without panel data is dropped. If
        // Opening names a panel that finished opening unheard, it moves to Opened.
        if (_group.Opened is { } opened && PanelOf(opened) is not { IsOpeningOrOpened: true }) _group.Opened = null;
        if (_group.Opening is { } opening && PanelOf(opening) is var panel && panel is not { IsOpening: true })
        {
            if (panel is { IsOpened: true }) _group.Opened = opening;
            _group.Opening = null;
        }
        foreach (var closing in _group.Closing.ToArray())
            if (PanelOf(closing) is not { IsClosing: true }) _group.RemoveClosing(closing);
    }

    void OnMemberAdded(SceneObject member) => Begin(member.GetComponent<IActor>()!);

    void OnMemberRemoved(SceneObject member)
    {
        // RemoveToggleable raises this event while the member is still in the map, which the
        // lookup needs.
        if (!_group.TryGetMember(member, out _, out var actor) || !actor.IsInitialized || PanelOf(actor) is null) return;
        Follow(actor, false);
        // No callback will report this member any more, so each reference to it is cleared by
        // hand, before the stop.
        if (_group.Opened == actor) _group.Opened = null;
        if (_group.Opening == actor) _group.Opening = null;
        _group.RemoveClosing(actor);
        _group.PreviousToggleableList.RemoveAll(previous => previous == actor || !previous.IsAlive());
        if (_group.WaitingForOpening == actor) _group.WaitingForOpening = null;
        if (_group.WaitingForImmediateOpening == actor) _group.WaitingForImmediateOpening = null;
        actor.StopIfNot();
    }

    // Status changes of the members.

    void Follow(IActor member, bool follow)
    {
        if (PanelOf(member) is not { } panel) return;
        // Unsubscribing first keeps a repeated call from attaching a handler twice; removing an
        // absent handler does nothing.
        panel.onBeginOpening -= OnOpening;
        panel.onOpened -= OnOpened;
        panel.onBeginClosing -= OnClosing;
        panel.onClosed -= OnClosed;
        if (!follow) return;
        panel.onBeginOpening += OnOpening;
        panel.onOpened += OnOpened;
        panel.onBeginClosing += OnClosing;
        panel.onClosed += OnClosed;
    }

    void OnOpening(DS_IToggleable panel)
    {
        _group.Opening = panel.Actor;
        Say($"toggleable {panel.Actor!.name} is opening");
    }

    void OnOpened(DS_IToggleable panel)
    {
        if (_group.Opening == panel.Actor) _group.Opening = null;
        _group.Opened = panel.Actor;
        Say($"toggleable {panel.Actor!.name} is opened");
    }

    void OnClosing(DS_IToggleable panel)
    {
        var member = panel.Actor!;
        Say($"toggleable {member.name} is closing");
        _group.AddClosing(member);
        if (_group.Opening == member) _group.Opening = null;
        if (_group.Opened == member)
        {
            Say("opened toggleable is closing");
            _group.Opened = null;
        }
        var history = _group.PreviousToggleableList;
        // Only a direct repeat is skipped: closing A, B, B leaves A, B, while A, B, A keeps all
        // three.
        if (panel.DoNotIncludeInPreviousOpenedList || history.Count > 0 && history[^1] == member) return;
        history.Add(member);
        if (history.Count > LongestHistory) history.RemoveAt(0);
    }

    void OnClosed(DS_IToggleable panel)
    {
        var member = panel.Actor!;
        _group.RemoveClosing(member);
        _group.OnToggleableClosed?.Invoke(Actor, member);
        Say($"toggleable {member.name} is closed, opened {_group.Opened}");
        if (!IsRunning) return;
        if (_group.WaitingForOpening is { } waiting)
        {
            // Clear the property first: opening runs callbacks at once, and another closing among
            // them would open the same member again.
            _group.WaitingForOpening = null;
            Open(waiting);
        }
        if (_group.WaitingForImmediateOpening is { } immediate)
        {
            _group.WaitingForImmediateOpening = null;
            OpenImmediately(immediate);
        }
    }

    // Requests to the group.

    void OnOpenRequested(EventArgs args, ToggleableRequestArgs request)
    {
        if (!TryFind(request, out var requested)) return;
        Say($"toggleable {request.MainID}'s open requested, meanwhile opening is {_group.Opening} and opened is {_group.Opened}");
        // The newest request wins: it discards a waiting one, even if the panel it names is
        // already open.
        _group.WaitingForOpening = _group.WaitingForImmediateOpening = null;
        if (requested == _group.Opening || requested == _group.Opened) return;
        // A closing panel must finish closing before it can open again.
        if (_group.Closing.Contains(requested)) CloseImmediately(requested);

        // Copied because commands change the group at once: after Open(requested), _group.Opening
        // can name the requested panel, and closing that would undo the request.
        var (opened, opening) = (_group.Opened, _group.Opening);
        if (opened is not null)
        {
            Say("Group contains opened, other handling is " + request.OtherHandling);
            // Closed before the request is parked, as an immediate close reaches OnClosed at once
            // and would release it while the open panel is still there.
            if (opening is not null) CloseOther(opening, request);
            // Park before closing the open panel: if B waits for A and A closes immediately,
            // OnClosed runs inside CloseOther and has to find B.
            if (Waits(request)) _group.WaitingForOpening = requested;
            else Open(requested);
            CloseOther(opened, request);
        }
        else if (opening is null) Open(requested);
        else
        {
            Say("Group contains opening, other handling is " + request.OtherHandling);
            // The requested panel opens first and takes over Opening, so OnClosing leaves that
            // reference alone when the other one closes.
            Open(requested);
            CloseOther(opening, request);
        }
    }

    void OnOpenImmediateRequested(EventArgs args, ToggleableRequestArgs request)
    {
        if (!TryFind(request, out var requested) || requested == _group.Opening || requested == _group.Opened) return;
        var opened = _group.Opened;
        if (opened is not null && Waits(request)) _group.WaitingForImmediateOpening = requested;
        else OpenImmediately(requested);
        if (opened is not null) CloseOther(opened, request);
    }

    void OnCloseRequested(EventArgs args, ToggleableRequestArgs request)
    {
        Say($"toggleable {request.MainID}'s close request received by {Actor.name}, is contained will be evaluated");
        if (!TryFind(request, out var requested)) return;
        Say($"toggleable {request.MainID}'s close requested, meanwhile opening or opened is {_group.OpenedOrOpening}");
        Close(requested);
    }

    void OnCloseCurrentRequested(EventArgs args)
    {
        if (_group.OpenedOrOpening is { } current) Close(current);
    }

    void OnCloseImmediateRequested(EventArgs args, ToggleableRequestArgs request)
    {
        if (TryFind(request, out var requested) && _group.Opened is not null) CloseImmediately(requested);
    }

    void OnCloseCurrentImmediateRequested(EventArgs args)
    {
        if (_group.Opened is { } opened) CloseImmediately(opened);
    }

    void OnToggleRequested(EventArgs args, ToggleableRequestArgs request)
    {
        Say($"toggleable {request.MainID}'s toggle request received by {Actor.name}, is contained will be evaluated");
        if (!TryFind(request, out _)) return;
        Say($"toggleable {request.MainID}'s toggle requested, meanwhile opening or opened is {_group.OpenedOrOpening}");
        // A closing panel is neither Opened nor Opening, so toggling it opens it again.
        if (_group.OpenedOrOpening?.ActorID == request.MainID) OnCloseRequested(args, request);
        else OnOpenRequested(args, request);
    }

    void OnOpenPrevious(EventArgs args) => OpenPrevious(OtherToggleableGroupHandling.None);

    void OnOpenPreviousOf(EventArgs args, ToggleableRequestArgs request)
    {
        // The ID only shows that the request concerns this group; the panel to open comes from the
        // history.
        if (TryFind(request, out _)) OpenPrevious(request.OtherHandling);
    }

    // The current panel adds itself to the history as it closes. Remove both it and the reopened one, so that going back twice goes
    // back two panels.
    void OpenPrevious(OtherToggleableGroupHandling handling)
    {
        var history = _group.PreviousToggleableList;
        if (history.Count == 0) return;
        var previous = history[^1];
        _openRequest.Raise(Actor, new(previous.ActorID, null, handling));
        // Raise returns after the close was recorded. With history [A] and B open, reopening A
        // gives [A, B]; the first removal leaves [A], the second empties it. With nothing open,
        // the first removal already takes A.
        if (history.Count > 0) history.RemoveAt(history.Count - 1);
        if (history.Count > 0 && history[^1] == previous) history.RemoveAt(history.Count - 1);
    }

    bool TryFind(ToggleableRequestArgs request, [NotNullWhen(true)] out IActor? member) =>
        _group.ToggleableMap.TryGetValue(request.MainID, out member);

    /// <summary>
    /// Independent of OtherClosesImmediately: with both flags set, an open panel closes at once and
    /// the waiting one opens within the same request.
    /// </summary>
    static bool Waits(ToggleableRequestArgs request) => (request.OtherHandling & OtherToggleableGroupHandling.WaitForOtherDisappear) != 0;

    void CloseOther(IActor member, ToggleableRequestArgs request)
    {
        if ((request.OtherHandling & OtherToggleableGroupHandling.OtherClosesImmediately) != 0) CloseImmediately(member);
        else Close(member);
    }

    void Open(IActor member) => _openCommand.Raise(member);
    void Close(IActor member) => _closeCommand.Raise(member);

    void OpenImmediately(IActor member)
    {
        var panel = PanelOf(member)!;
        var mode = panel.OpeningMode;
        // The mode is swapped only for the command, which takes effect synchronously, and is
        // restored even if a listener throws. The member must have panel data.
        panel.OpeningMode = ToggleableProcessMode.Immediate;
        try { Open(member); }
        finally { panel.OpeningMode = mode; }
    }

    void CloseImmediately(IActor member)
    {
        var panel = PanelOf(member)!;
        var mode = panel.ClosingMode;
        panel.ClosingMode = ToggleableProcessMode.Immediate;
        try { Close(member); }
        finally { panel.ClosingMode = mode; }
        // A panel that was already closing ignores the command, so finish its transition directly.
        if (panel is DS_ToggleableBaseImplementation { IsClosing: true } closing) closing.CheckoutClosingFinished();
    }

    /// <summary>
    /// The one getter is pointed at a different member by each call, so its data is read right
    /// after the lookup.
    /// </summary>
    DS_IToggleable? PanelOf(IActor member) => _toggleableData.TryGetDataSet(member) ? _toggleableData.Data : null;

    void Say(string line)
    {
        if (_log) Log.Info("&TOGGLEABLE GROUP | " + line, this);
    }
}
