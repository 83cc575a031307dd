namespace Blastrix;

/// <summary>What remains visible of the run's HUD while something else needs the player's attention.</summary>
public enum InGamePanelMinimizeRequestPreset
{
    None = 0, InterLayer = 1, BossFight = 2, RebaseButtonStaysOnly = 3, AllHidden = 4, DepthStaysOnly = 5
}

/// <summary>
/// One preset, and the parts of the HUD that it hides. It applies while there is at least one request; each requester only removes its own.
/// </summary>
public class InGamePanelMinimizeRequest : IInitializedBehaviour
{
    public InGamePanelMinimizeRequestPreset RequestPreset;
    /// <summary>Actors that are stopped and hidden.</summary>
    public Actor[] MinimizeDependentActors = [];
    public SceneObject[] MinimizeDependentSceneObjects = [];
    /// <summary>Panels that are closed.</summary>
    public Actor[] MinimizeDependentToggleables = [];
    /// <summary>Elements that stay visible, but locked.</summary>
    public Actor[] MinimizeDependentLockables = [];
    bool _isMinimized, _initialized;

    public event Action<InGamePanelMinimizeRequest, bool>? onIsMinimizedChanged;

    /// <summary>The current requesters.</summary>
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

/// <summary>The parts of the run's HUD, for features that point at one or hide one.</summary>
public class DS_InGamePanel : DataSet
{
    // Tutorials show, hide and highlight these.
    public Actor? BombCountDisplayActor;
    public Actor? RebaseButtonActor;
    public Actor? InventoryButtonActor;
    public Button? ExplodeConnectedBombsButton;
    public Transform? AmmoCounterFocusTransform;
    public Transform? InventoryFocusTransform;
    /// <summary>The images of the on-screen joystick.</summary>
    public Image[] JoystickImages = [];
    /// <summary>The HUD's actors, except those that are run by other actors.</summary>
    public Actor[] ChildActorsToRun = [];
    public InGamePanelMinimizeRequest[] MinimizeRequests = [];
    public InGamePanelMinimizeRequest[] TutorialMinimizeRequests = [];

    public List<InGamePanelMinimizeRequest> MinimizeRequestList { get; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // The joystick outlives the panel, so the panel's blueprint cannot refer to it.
        if (JoystickImages.Length == 0 && GlobalDataSets.TryGetDataSet<DS_UIJoystick>()?.JoystickHandleContainer is { } stick)
            JoystickImages = [.. stick.GetComponentsInChildren<Image>(includeInactive: true)];
        MinimizeRequestList.AddRange(MinimizeRequests);
        MinimizeRequestList.AddRange(TutorialMinimizeRequests);
        foreach (var request in MinimizeRequestList) request.InitializeIfNot();
    }

    /// <summary>Does nothing for a preset that this HUD does not have.</summary>
    public void RegisterToMinimizeRequest(InGamePanelMinimizeRequestPreset preset, Component requester) =>
        Find(preset)?.MinimizeRequestingList.Add(requester);
    public void UnRegisterFromMinimizeRequest(InGamePanelMinimizeRequestPreset preset, Component requester) =>
        Find(preset)?.MinimizeRequestingList.Remove(requester);

    InGamePanelMinimizeRequest? Find(InGamePanelMinimizeRequestPreset preset) =>
        MinimizeRequestList.Find(request => request.RequestPreset == preset);

    /// <summary>
    /// Finds the HUD's actors, so that content need not list them. Excludes notifications and buttons in the world, which are run by other
    /// code.
    /// </summary>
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
    /// <summary>The part of the screen that receives the player's fingers.</summary>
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
