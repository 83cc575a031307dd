namespace Blastrix;

/// <summary>What is left of the run's screen while something else needs the player's eye.</summary>
public enum InGamePanelMinimizeRequestPreset { None = 0, InterLayer = 1, BossFight = 2, RebaseButtonStaysOnly = 3, AllHidden = 4, DepthStaysOnly = 5 }

/// <summary>
/// One preset and what of the screen gives way for it: it holds as long as anybody asks for it, and each who asked lifts only
/// his own request.
/// </summary>
public class InGamePanelMinimizeRequest : IInitializedBehaviour
{
    public InGamePanelMinimizeRequestPreset RequestPreset;
    /// <summary>Stopped and hidden.</summary>
    public Actor[] MinimizeDependentActors = [];
    public SceneObject[] MinimizeDependentSceneObjects = [];
    /// <summary>Panels that are closed.</summary>
    public Actor[] MinimizeDependentToggleables = [];
    /// <summary>Seen, but locked.</summary>
    public Actor[] MinimizeDependentLockables = [];
    bool _isMinimized, _initialized;

    public event Action<InGamePanelMinimizeRequest, bool>? onIsMinimizedChanged;

    /// <summary>Who asks for it now.</summary>
    public SignalingList<Component> MinimizeRequestingList { get; } = new();

    public bool IsMinimized
    {
        get => _isMinimized;
        set
        {
            if (_isMinimized == value) return;
            _isMinimized = value;
            onIsMinimizedChanged?.Invoke(this, value);
        }
    }

    public void InitializeIfNot()
    {
        if (_initialized) return;
        _initialized = true;
        MinimizeRequestingList.IsUnique = true;
        MinimizeRequestingList.InitializeIfNot();
        MinimizeRequestingList.onChange += requests => IsMinimized = requests.Count > 0;
    }
}

/// <summary>The screen of a run: what stands on it, for all who have to point at a part of it or want it out of the way.</summary>
public class DS_InGamePanel : DataSet
{
    // Where lessons show and hide a part, or put the light on it.
    public Actor? BombCountDisplayActor;
    public Actor? RebaseButtonActor;
    public Actor? InventoryButtonActor;
    public Button? ExplodeConnectedBombsButton;
    public Transform? AmmoCounterFocusTransform;
    public Transform? InventoryFocusTransform;
    /// <summary>Of the stick on the screen.</summary>
    public Image[] JoystickImages = [];
    /// <summary>The actors on the screen, without those that others on it run.</summary>
    public Actor[] ChildActorsToRun = [];
    public InGamePanelMinimizeRequest[] MinimizeRequests = [];
    public InGamePanelMinimizeRequest[] TutorialMinimizeRequests = [];

    public List<InGamePanelMinimizeRequest> MinimizeRequestList { get; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // The stick outlives the panel, so the panel's blueprint cannot name it.
        if (JoystickImages.Length == 0 && GlobalDataSets.TryGetDataSet<DS_UIJoystick>()?.JoystickHandleContainer is { } stick)
            JoystickImages = [.. stick.GetComponentsInChildren<Image>(includeInactive: true)];
        MinimizeRequestList.AddRange(MinimizeRequests);
        MinimizeRequestList.AddRange(TutorialMinimizeRequests);
        foreach (var request in MinimizeRequestList) request.InitializeIfNot();
    }

    /// <summary>A preset that the screen doesn't know changes nothing.</summary>
    public void RegisterToMinimizeRequest(InGamePanelMinimizeRequestPreset preset, Component requester) => Find(preset)?.MinimizeRequestingList.Add(requester);
    public void UnRegisterFromMinimizeRequest(InGamePanelMinimizeRequestPreset preset, Component requester) => Find(preset)?.MinimizeRequestingList.Remove(requester);

    InGamePanelMinimizeRequest? Find(InGamePanelMinimizeRequestPreset preset) => MinimizeRequestList.Find(request => request.RequestPreset == preset);

    /// <summary>Finds the actors on the screen, so that content need not list them. Notifications and buttons in the world are run by others.</summary>
    protected override void OnConfigureEditorData(IActor actor)
    {
        base.OnConfigureEditorData(actor);
        ChildActorsToRun = [.. actor.transform.GetComponentsInChildren<Actor>(includeInactive: true).Where(child =>
            child != actor && child.transform.Parent is { } parent
            && !parent.name.Contains("Notifications") && !parent.name.Contains("WorldButtons")
            && parent.GetComponentInParent<IActor>() == actor)];
    }
}

public class MNF_InGamePanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_InGamePanel> _inGamePanel = new();
    /// <summary>The part of the screen that takes the player's fingers.</summary>
    public DSInstaller<RefVar<PointerDownUpBehaviour>> InputPointer = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is not null) _inGamePanel.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor)
    {
        _inGamePanel.InstallField(actor);
        InputPointer.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_inGamePanel, InputPointer];
}
