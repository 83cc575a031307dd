namespace Blastrix;

/// <summary>Requests to prevent the start of a run.</summary>
public class DS_ReleaseLogic : DataSet<DS_ReleaseLogic>
{
    /// <summary>While this list has entries, there is no button to start a run.</summary>
    public SignalingList<INorvaneObject, INorvaneObject> Blocking { get; } = new();

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        Blocking.IsUnique = true;
        Blocking.InitializeIfNot();
    }
}

public class MNF_ReleaseLogic : MBDataSetManifest
{
    [Authored] DSInstaller<DS_ReleaseLogic> _releaseButton = new();

    public override void OnInstallManifestData(IActor? actor) => _releaseButton.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_releaseButton];
}

/// <summary>
/// What the start button does, in order: each holder has the button until its condition is met, and the last one starts the run.
/// </summary>
public class DS_ReleaseButtons : DataSet
{
    public Actor[] ReleaseButtonHolders = [];
}

public class MNF_ReleaseButtons : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ReleaseButtons> _releaseButton = new();

    public override void OnInstallManifestData(IActor? actor) => _releaseButton.InstallField(actor);
}

[Toolkit]
public class State_BlockReleaseButtonWhileWorking : MonoStateComponent
{
    [Authored] DSGetter<DS_ReleaseLogic> _releaseButton = DSGetter<DS_ReleaseLogic>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        _releaseButton.GetDataSet(Actor)!.Blocking.Add(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _releaseButton.Required.Blocking.Remove(this);
    }
}

/// <summary>Starts the run on click, once. If the default bomb has no free runs left, opens the selection instead.</summary>
public class State_ReleaseButtonAbleToRelease : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<Button> _button = new();
    [Authored] EventField _releaseEvent = new();
    /// <summary>Needed if a used-up bomb is selected after the earlier holders have finished.</summary>
    [Authored] GenericKey? _defaultBombSelector;

    protected override void OnEnter()
    {
        base.OnEnter();
        _button.Value.IsInteractable = true;
        _button.Value.Clicked += Release;
        UntilExit(() => _button.Value.Clicked -= Release);
    }

    void Release()
    {
        if (_defaultBombSelector is not null
            && GlobalServices
                .GetService<IPlayerDefaultBombService>().SelectedDefaultBombUsageData is { IsInfiniteUsage: false, RemainingUsage: <= 0 })
        {
            GlobalServices.GetService<IGameStateDependentPanelProvideService>()
                .PreparePanel(_defaultBombSelector, null, null, alsoOpen: true, DS_BlastrixGameState.GlobalSingle.GameState);
            return;
        }
        _releaseEvent.Raise(Actor);
        _button.Value.IsInteractable = false;
    }
}

/// <summary>Shows the start button while nothing blocks it, and runs its holders in order.</summary>
public class State_ReleaseButtonRunChild : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ReleaseButtons> _releaseButtons = new();
    [Authored, Resolved] DSGetter<DS_ReleaseLogic> _releaseLogic = DSGetter<DS_ReleaseLogic>.SingleGlobal();
    Routine? _routine;
    DS_IToggleable _selfToggleable = null!;
    bool _placeHoldersRunning;

    public SignalingList<INorvaneObject, INorvaneObject> Blocking => _releaseLogic.Required.Blocking;

    protected override void OnGetData()
    {
        base.OnGetData();
        _selfToggleable = Actor.GetDataSet<DS_IToggleable>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _placeHoldersRunning = false;
        Blocking.onChange += OnBlockingChanged;
        UntilExit(() => Blocking.onChange -= OnBlockingChanged);
        EvaluateOpen();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopHolders();
        var mode = _selfToggleable.ClosingMode;
        _selfToggleable.ClosingMode = ToggleableProcessMode.Immediate;
        _selfToggleable.CloseIfNot(default);
        _selfToggleable.ClosingMode = mode;
    }

    protected void Close() => _selfToggleable.CloseIfNot(default);

    protected virtual void EvaluateOpen()
    {
        if (Blocking.Count > 0)
        {
            if (!_selfToggleable.IsOpeningOrOpened) return;
            Close();
            StopHolders();
            _placeHoldersRunning = false;
            return;
        }
        _selfToggleable.OpenIfNot(default);
        // If a tutorial removes its block while the page is being hidden, the holders start when the page opens again.
        if (!_placeHoldersRunning && IsActiveAndEnabled) _routine = StartRoutine(RunHolders());
    }

    IEnumerator RunHolders()
    {
        _placeHoldersRunning = true;
        // A holder that was interrupted may still be visible.
        foreach (var holder in _releaseButtons.Required.ReleaseButtonHolders) holder.sceneObject.SetActive(false);
        foreach (var holder in _releaseButtons.Required.ReleaseButtonHolders)
        {
            holder.sceneObject.SetActive(true);
            holder.InitializeIfNot();
            holder.UserActor = Actor;
            holder.BeginIfNot();
            while (holder.IsRunning) yield return Wait.Frame;
            holder.sceneObject.SetActive(false);
        }
    }

    void OnBlockingChanged(SignalingList<INorvaneObject, INorvaneObject> blocking) => EvaluateOpen();

    void StopHolders()
    {
        StopRoutine(_routine);
        foreach (var holder in _releaseButtons.Required.ReleaseButtonHolders) holder.StopIfNot();
    }
}

/// <summary>For a button that is part of a larger panel, and is shown and hidden with it.</summary>
public class State_ReleaseButtonShow : State_ReleaseButtonRunChild
{
    DS_IToggleable _userPanel = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _userPanel = Actor.UserActor!.GetDataSet<DS_IToggleable>();
    }

    protected override void OnEnter()
    {
        _userPanel.onStatusChanged += OnUserPanelChanged;
        UntilExit(() => _userPanel.onStatusChanged -= OnUserPanelChanged);
        base.OnEnter();
    }

    protected override void EvaluateOpen()
    {
        if (_userPanel.IsOpeningOrOpened) base.EvaluateOpen();
        else Close();
    }

    void OnUserPanelChanged(DS_IToggleable panel) => EvaluateOpen();
}
