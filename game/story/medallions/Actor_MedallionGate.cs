namespace Blastrix;

public interface IMedallionGate
{
    IReadOnlyList<ItemKeyProvider> RequiredMedallions { get; }
    bool IsMedallionCollected(ItemKeyProvider key);
    bool IsGateReadyToOpen();
    bool IsGateOpened();
    void MedallionCollected(int medallionIndex);
    /// <summary>Returns null if the medallion was collected before the gate began.</summary>
    IActor? GetTerrainSpawnedMedallion(ItemKeyProvider key);
    event Action<ItemKeyProvider>? OnMedallionCollected;
}

/// <summary>A gate that hides its medallions in the map's ground, and opens when the player has brought all of them.</summary>
public class Actor_MedallionGate : StoryChapter, IMedallionGate
{
    const string FreezeRequestID = "MedallionGate";
    const float PromptHeight = 2, PlugInterval = 0.25f, PlugSeconds = 2, CutsceneDelay = 0.5f;

    /// <summary>Medallions are saved by their position here: append, never reorder.</summary>
    [Authored] List<RequiredMedallionData> _requiredMedallionData = [];
    [Authored] SceneObject _gateOpened, _gateClosed;
    [Authored] ActorDetectingArea _gateDetectingArea;
    [Authored] TimelineDirector _gateOpeningCutscene;
    [Authored] ACM_PlayerCloseStateAndSceneObjectActivator _playerCloseActivator;

    readonly List<ItemKeyProvider> _requiredMedallions = [];
    readonly List<WorldGateMedallionSlotDisplay> _medallionDisplays = [], _plugWaitingDisplays = [];
    readonly Dictionary<ItemKeyProvider, Actor> _terrainSpawnedMedallions = [];
    DS_MedallionGateGlobal _medallionGateGlobal = null!;
    DS_MedallionGateGlobalPersistent _medallionGateGlobalPersistent = null!;

    public event Action<ItemKeyProvider>? OnMedallionCollected;

    public IReadOnlyList<ItemKeyProvider> RequiredMedallions => _requiredMedallions;

    static IInGameConfirmButton? Prompt => GlobalDataSets.TryGetDataSet<IInGameConfirmButton>();

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet<IMedallionGate>(this);
        _medallionGateGlobal = DS_MedallionGateGlobal.GlobalSingle;
        _medallionGateGlobalPersistent = GlobalDataSets.GetDataSet<DS_MedallionGateGlobalPersistent>();
        foreach (var medallion in _requiredMedallionData)
        {
            _requiredMedallions.Add(medallion.WorldGateMedallionSlotDisplay.MedallionKey = medallion.MedallionKey);
            _medallionDisplays.Add(medallion.WorldGateMedallionSlotDisplay);
        }
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _playerCloseActivator.StartChecking();
        _playerCloseActivator.onIsPlayerCloseChanged += OnPlayerCloseChanged;
        _gateClosed.SetActive(!IsGateOpened());
        _gateOpened.SetActive(IsGateOpened());
        UpdateSlots();
        if (IsGateOpened()) return;
        _gateDetectingArea.onActorEnter += OnAreaEntered;
        _gateDetectingArea.onActorExit += OnAreaExited;
        for (var index = 0; index < _requiredMedallions.Count; index++)
            if (!IsMedallionCollected(index)) Bury(index);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _playerCloseActivator.onIsPlayerCloseChanged -= OnPlayerCloseChanged;
        _playerCloseActivator.StopChecking(deactivateContainer: true, setPlayerCloseFalse: true);
        StopWatchingArea();
        foreach (var key in _terrainSpawnedMedallions.Values.Where(key => key.IsAlive()))
        {
            key.StopIfNot();
            Objects.Destroy(key.sceneObject);
        }
        _terrainSpawnedMedallions.Clear();
    }

    public bool IsMedallionCollected(ItemKeyProvider key) => IsMedallionCollected(_requiredMedallions.IndexOf(key));
    public bool IsMedallionCollected(int index) => IsSlot(index) && _medallionGateGlobalPersistent.IsMedallionCollected(this, index);
    public bool IsGateReadyToOpen() => _requiredMedallions.TrueForAll(IsMedallionCollected);
    public bool IsGateOpened() => _medallionGateGlobalPersistent.IsMedallionGateCompleted(this);
    public IActor? GetTerrainSpawnedMedallion(ItemKeyProvider key) => _terrainSpawnedMedallions.GetValueOrDefault(key);

    public void MedallionCollected(int medallionIndex)
    {
        if (!IsSlot(medallionIndex) || IsMedallionCollected(medallionIndex)) return;
        _medallionGateGlobalPersistent.CollectMedallion(this, medallionIndex);
        OnMedallionCollected?.Invoke(_requiredMedallions[medallionIndex]);
        _plugWaitingDisplays.Add(_medallionDisplays[medallionIndex]);
    }

    bool IsSlot(int index) => index >= 0 && index < _medallionDisplays.Count;

    void Bury(int index)
    {
        var item = _requiredMedallions[index];
        if (_requiredMedallionData[index].SpawnPoint is not { } point)
        {
            Log.Error($"No spawn point found for medallion {(item, index)}", this);
            return;
        }
        var key = Objects.Clone(item.GetDataSet<DS_MedallionKeyItem>().TerrainSpawnedBlueprint, point).GetComponent<Actor>()!;
        key.InitializeIfNot();
        (key.UserActor, key.ActorID) = (this, $"{ActorID}_Medallion_{index}");
        var spawned = key.GetDataSet<DS_TerrainSpawned>();
        (spawned.ItemKey, spawned.ID) = (item, index);
        _terrainSpawnedMedallions[item] = key;
        key.BeginIfNot();
    }

    void OnPlayerCloseChanged(bool isClose) => UpdateSlots();

    void UpdateSlots()
    {
        foreach (var (index, slot) in _medallionDisplays.Index())
            if (IsGateOpened()) slot.SetOpenedDisplay();
            else if (IsMedallionCollected(index)) slot.ShowPluggedDisplay();
            else slot.ShowEmptyDisplay();
    }

    void OnAreaEntered(IActor actor, Collider? collider)
    {
        if (IsGateReadyToOpen()) Offer("GATE IS READY!", "Open Gate", () => PlayScene(Open(actor)));
        else if (_plugWaitingDisplays.Count > 0) Offer("PLUG MEDALLIONS", "Confirm", () => StartRoutine(Plug(actor)));
        else Offer("MISSING MEDALLIONS", "Show", () => _medallionGateGlobal.UsePanel(panel => panel.ShowMedallions(this)));
    }

    void Offer(string text, string buttonText, Action onClick) =>
        Prompt?.Show(text, onClick, transform, PromptHeight, null, buttonText, hideOnClick: true);

    void OnAreaExited(IActor actor, Collider? collider) => Prompt?.Hide();

    void StopWatchingArea()
    {
        _gateDetectingArea.onActorEnter -= OnAreaEntered;
        _gateDetectingArea.onActorExit -= OnAreaExited;
    }

    IEnumerator Plug(IActor unit)
    {
        while (_plugWaitingDisplays is [var slot, ..])
        {
            _plugWaitingDisplays.RemoveAt(0);
            slot.DoPlugAnimation(unit.MovementTransform).Forget(this);
            yield return Wait.Seconds(PlugInterval);
        }
    }

    // The button is only shown once, so if the cut-scene is interrupted, the gate must still open.
    IEnumerator Open(IActor unit)
    {
        StopWatchingArea();
        AtSceneEnd(FinishOpening);
        if (_plugWaitingDisplays.Count > 0)
        {
            StartRoutine(Plug(unit));
            yield return Wait.Seconds(PlugSeconds);
        }
        _gateOpened.SetActive(true);
        foreach (var slot in _medallionDisplays) slot.SetOpenedDisplay();
        Hold(unit, FreezeRequestID);
        _medallionGateGlobal.UsePanel(panel => panel.ShowMedallionGateOpened(this));
        yield return Wait.Seconds(CutsceneDelay);
        _gateOpeningCutscene.Play();
        yield return Wait.Seconds(_gateOpeningCutscene.Duration);
    }

    void FinishOpening()
    {
        _medallionGateGlobalPersistent.CompleteMedallionGate(this);
        if (IsBeingDestroyed) return;
        _gateOpened.SetActive(true);
        _gateClosed.SetActive(false);
    }
}

public class RequiredMedallionData
{
    public SOContext_MedallionKeyItem MedallionKey;
    public WorldGateMedallionSlotDisplay WorldGateMedallionSlotDisplay;
    /// <summary>Where the medallion is buried.</summary>
    public Transform? SpawnPoint;
}

/// <summary>The gate's icon on the minimap, with the number of found medallions.</summary>
public class Actor_MedallionGateMiniMapContent : MiniMapIconActor
{
    [Authored] Label _collectedMedallionsText;
    [Authored] SceneObject _notCompleted, _completed;

    protected override void OnBegin()
    {
        base.OnBegin();
        if (_miniMapContent.Value?.RequestingActor?.TryGetDataSet<IMedallionGate>() is not { } gate) return;
        _collectedMedallionsText.Text = $"{gate.RequiredMedallions.Count(gate.IsMedallionCollected)}/{gate.RequiredMedallions.Count}";
        _completed.SetActive(gate.IsGateOpened());
        _notCompleted.SetActive(!gate.IsGateOpened());
    }
}
