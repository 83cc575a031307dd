namespace Blastrix;

/// <summary>Runs the HUD's actors, and hides parts of the HUD while a preset is requested.</summary>
public class State_ControlInGamePanel : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_InGamePanel> _inGamePanel = new();
    /// <summary>The panels that open in the middle of the screen, over the unit.</summary>
    [Authored, Resolved] DSGetter<ToggleableGroupDataSet> _middleToggleableGroup = new();
    [Authored] EventField _hidePlayerBars = new();
    [Authored] EventField _unHidePlayerBars = new();
    bool _hideRequested;

    DS_InGamePanel Panel => _inGamePanel.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _hideRequested = false;
        _middleToggleableGroup.Required.onOpenedChanged += OnMiddlePanelChanged;
        UntilExit(() => _middleToggleableGroup.Required.onOpenedChanged -= OnMiddlePanelChanged);
        foreach (var child in Panel.ChildActorsToRun)
            if (child.sceneObject.ActiveSelf) Actor.StartTransientUsedActor(child);
        foreach (var request in Panel.MinimizeRequestList)
        {
            request.onIsMinimizedChanged += Apply;
            Apply(request, request.IsMinimized);
        }
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var request in Panel.MinimizeRequestList)
        {
            request.onIsMinimizedChanged -= Apply;
            Hide(request.MinimizeDependentActors);
            foreach (var panel in request.MinimizeDependentToggleables) panel.StopIfNot();
        }
        foreach (var child in Panel.ChildActorsToRun)
            if (child.IsRunning) Actor.StopTransientUsedActor(child);
        if (_hideRequested) _unHidePlayerBars.Raise(Actor);
    }

    void OnMiddlePanelChanged(IActor? group, IActor? old, IActor? opened)
    {
        _hideRequested = opened is not null;
        (_hideRequested ? _hidePlayerBars : _unHidePlayerBars).Raise(Actor);
    }

    void Apply(InGamePanelMinimizeRequest request, bool isMinimized)
    {
        if (isMinimized) Minimize(request);
        else Restore(request);
    }

    void Minimize(InGamePanelMinimizeRequest request)
    {
        Hide(request.MinimizeDependentActors);
        foreach (var part in request.MinimizeDependentSceneObjects) part.SetActive(false);
        foreach (var panel in request.MinimizeDependentToggleables) Begun(panel).GetDataSet<DS_IToggleable>().CloseIfNot(default);
        foreach (var element in request.MinimizeDependentLockables) LocksOf(element).Add(request.RequestPreset.ToString());
    }

    // Only restore what no other preset hides. Locks have their own counters.
    void Restore(InGamePanelMinimizeRequest request)
    {
        foreach (var actor in request.MinimizeDependentActors)
        {
            if (IsCovered(actor, static other => other.MinimizeDependentActors)) continue;
            actor.sceneObject.SetActive(true);
            actor.UserActor = Actor;
            Begun(actor);
        }
        foreach (var part in request.MinimizeDependentSceneObjects)
            if (!IsCovered(part, static other => other.MinimizeDependentSceneObjects)) part.SetActive(true);
        foreach (var panel in request.MinimizeDependentToggleables)
            if (!IsCovered(panel, static other => other.MinimizeDependentToggleables))
                Begun(panel).GetDataSet<DS_IToggleable>().OpenIfNot(default);
        foreach (var element in request.MinimizeDependentLockables) LocksOf(element).Remove(request.RequestPreset.ToString());
    }

    bool IsCovered<T>(T part, Func<InGamePanelMinimizeRequest, T[]> dependents) =>
        Panel.MinimizeRequestList.Exists(other => other.IsMinimized && dependents(other).Contains(part));

    static void Hide(Actor[] actors)
    {
        foreach (var actor in actors)
        {
            actor.StopIfNot();
            actor.sceneObject.SetActive(false);
        }
    }

    static Actor Begun(Actor actor)
    {
        actor.InitializeIfNot();
        actor.BeginIfNot();
        return actor;
    }

    static SignalingList<string, string> LocksOf(Actor element) => Begun(element).GetDataSet<DS_InGameLockableElement>().LockRequests;
}

/// <summary>A part of the HUD that is locked while there is at least one requester.</summary>
public class DS_InGameLockableElement : DataSet
{
    public SignalingList<string, string> LockRequests { get; } = new();

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        LockRequests.IsUnique = true;
        LockRequests.InitializeIfNot();
    }
}

public class MNF_InGameLockableElement : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_InGameLockableElement> _inGameLockable = new();

    public override void OnInstallManifestData(IActor? actor) => _inGameLockable.InstallField(actor);
}

/// <summary>Shows a part of the HUD as locked or unlocked.</summary>
public class SM_InGameLockableElement : MoldedStateMachineComponent
{
    [Authored] StateField _lockedState = new();
    [Authored] StateField _unlockedState = new();
    [Authored, Resolved] DSGetter<DS_InGameLockableElement> _lockableElement = new();

    bool IsLocked => _lockableElement.Required.LockRequests.Count > 0;

    protected override bool ForceManualUpdate => true;
    protected override StateField InitialState => IsLocked ? _lockedState : _unlockedState;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_unlockedState, _lockedState, () => IsLocked);
        AddCallbackTransition(_lockedState, _unlockedState, () => !IsLocked);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _lockableElement.Required.LockRequests.onChange += OnLocksChanged;
        UntilExit(() => _lockableElement.Required.LockRequests.onChange -= OnLocksChanged);
    }

    void OnLocksChanged(SignalingList<string, string> locks) => Evaluate();
}
