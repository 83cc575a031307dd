/*
 * Turns the markers selected on the active map into navigation arrows. The selection lives in
 * DS_MiniMapGlobalPersistent and the content in DS_MiniMapGlobal; their events lead to
 * AddNavigationAssist and RemoveNavigationAssist, which keep one Marker per content ID in
 * _navigationRequests. A change of map or of the level's arrow data clears these and builds them
 * again with SyncInitialState. Each frame, OnUpdate moves the targets along with their content and
 * deselects the markers that the unit has reached.
 */
namespace Blastrix;

public interface IMiniMapMarkerNavigationService
{
    void AddNavigationAssist(MiniMapContent? content);
    void RemoveNavigationAssist(string? contentId);
}

/// <summary>Shows an arrow to each marker of the active map, and removes the marker when the unit has reached it.</summary>
public class APS_MiniMapMarkerNavigation : ApplicationMonoService<IMiniMapMarkerNavigationService>, IMiniMapMarkerNavigationService
{
    static readonly NavigationAssistType[] _assistTypes = [NavigationAssistType.IndicatorArrowOnPlayer];

    [Authored] bool _removeOnDistanceClose = true;
    [Authored] float _closeDistanceThreshold = 1;
    readonly Dictionary<string, Marker> _navigationRequests = [];
    /// <summary>
    /// Empty between updates; OnUpdate fills and clears it.
    /// </summary>
    readonly List<string> _reached = [];
    DS_MiniMapGlobalPersistent _miniMapGlobalPersistent = null!;
    DS_MiniMapGlobal _miniMapGlobal = null!;
    DS_MapLoad _mapLoad = null!;
    /// <summary>Belongs to the level; null between two levels.</summary>
    DS_PlayerNavigationAssistGlobal? _navigationAssistGlobal;

    protected override IMiniMapMarkerNavigationService Service => this;

    public override void OnServiceBegin()
    {
        (_miniMapGlobalPersistent, _miniMapGlobal) = (DS_MiniMapGlobalPersistent.GlobalSingle, DS_MiniMapGlobal.GlobalSingle);
        _miniMapGlobalPersistent.OnNavigationContentSelected += OnNavigationContentSelected;
        _miniMapGlobalPersistent.OnNavigationContentDeselected += OnNavigationContentDeselected;
        _miniMapGlobalPersistent.OnNavigationContentSelectionCleared += OnNavigationContentSelectionCleared;
        _miniMapGlobal.OnMiniMapContentAdded += OnMiniMapContentAdded;
        _miniMapGlobal.OnMiniMapContentRemoved += OnMiniMapContentRemoved;
        _mapLoad = DS_MapLoad.GlobalSingle;
        _mapLoad.onActiveMapChanged += OnActiveMapChanged;
        DataSetRegistry<DS_PlayerNavigationAssistGlobal>.RegisterDataChanged(OnArrowsChanged);
        GlobalDataSets.TryGetDataSet(out _navigationAssistGlobal);
        // Needs _navigationAssistGlobal, as AddNavigationAssist does nothing without it. If the
        // level's data comes later, OnArrowsChanged makes up for it.
        SyncInitialState();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    public override void OnServiceStop()
    {
        UnRegisterUpdate(UpdateMode.Update, OnUpdate);
        _miniMapGlobalPersistent.OnNavigationContentSelected -= OnNavigationContentSelected;
        _miniMapGlobalPersistent.OnNavigationContentDeselected -= OnNavigationContentDeselected;
        _miniMapGlobalPersistent.OnNavigationContentSelectionCleared -= OnNavigationContentSelectionCleared;
        _miniMapGlobal.OnMiniMapContentAdded -= OnMiniMapContentAdded;
        _miniMapGlobal.OnMiniMapContentRemoved -= OnMiniMapContentRemoved;
        _mapLoad.onActiveMapChanged -= OnActiveMapChanged;
        DataSetRegistry<DS_PlayerNavigationAssistGlobal>.UnRegisterDataChanged(OnArrowsChanged);
        ClearNavigationRequests();
    }

    public void AddNavigationAssist(MiniMapContent? content)
    {
        if (content?.ContentID is not { Length: > 0 } id || _navigationAssistGlobal is null) return;
        if (_navigationRequests.TryGetValue(id, out var known))
        {
            // The target and the request stay, so the arrow is not doubled; from the next update
            // on, it follows the new content.
            known.Content = content;
            return;
        }
        var target = new SceneObject("MinimapNavTarget_" + id).transform;
        target.SetParent(transform);
        target.Position = content.WorldPosition.XYZ(BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull()?.MovementTransform.Position.Z ?? 0);
        // The request and the marker share the target, so moving it in OnUpdate also moves what
        // the arrow points to.
        var marker = _navigationRequests[id] = new(new(_assistTypes, target, this), target) { Content = content };
        _navigationAssistGlobal.AddNavigationAssist(marker.Request);
    }

    public void RemoveNavigationAssist(string? contentId)
    {
        if (contentId is null || !_navigationRequests.Remove(contentId, out var marker)) return;
        _navigationAssistGlobal?.RemoveNavigationAssist(marker.Request);
        if (marker.Target.IsAlive()) Objects.Destroy(marker.Target.sceneObject);
    }

    void ClearNavigationRequests()
    {
        // Goes over a copy of the keys, because each call takes an entry out of the dictionary.
        foreach (var id in _navigationRequests.Keys.ToArray()) RemoveNavigationAssist(id);
    }

    // The arrows to the old map's markers must not stay.
    void OnActiveMapChanged(ItemKeyProvider? oldMap, ItemKeyProvider? map)
    {
        ClearNavigationRequests();
        SyncInitialState();
    }

    void OnArrowsChanged(DataChangeArgs<DS_PlayerNavigationAssistGlobal> change)
    {
        // The requests must be withdrawn from the old data before the field is replaced. Without
        // new data, the sync adds nothing.
        ClearNavigationRequests();
        _navigationAssistGlobal = change.NewData;
        SyncInitialState();
    }

    void SyncInitialState()
    {
        // Content listed in both collections still gets one arrow: the second call only refreshes
        // the marker.
        foreach (var content in _miniMapGlobal.MiniMapActorContent.Values.Concat(_miniMapGlobal.MiniMapIDContent.Values))
            OnMiniMapContentAdded(content);
    }

    /// <summary>
    /// A null from the lookup is ignored; the arrow then comes from OnMiniMapContentAdded once the
    /// content is registered.
    /// </summary>
    void OnNavigationContentSelected(string mapId, string contentId) => AddNavigationAssist(_miniMapGlobal.FindContentById(contentId));
    void OnNavigationContentDeselected(string mapId, string contentId) => RemoveNavigationAssist(contentId);
    void OnNavigationContentSelectionCleared(string mapId) => ClearNavigationRequests();

    void OnMiniMapContentAdded(MiniMapContent content)
    {
        if (IsSelected(content)) AddNavigationAssist(content);
    }

    void OnMiniMapContentRemoved(MiniMapContent content)
    {
        if (content.ContentID is not { } id || !_navigationRequests.TryGetValue(id, out var marker)) return;
        // A selected marker outlives its content: the arrow keeps pointing to the last position
        // until the content is added again or the marker is deselected.
        if (IsSelected(content)) marker.Content = null;
        else RemoveNavigationAssist(id);
    }

    bool IsSelected(MiniMapContent content) =>
        content.ContentID is { } id && _miniMapGlobalPersistent.GetSelectedNavigationContentsForActiveMap()?.Contains(id) is true;

    void OnUpdate()
    {
        if (_navigationRequests.Count == 0 || !BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive()) return;
        var unit = BRIXPlayerHelper_Blastrix.MovementTransform.Position;
        foreach (var (id, marker) in _navigationRequests)
        {
            if (marker.Content is { } content) marker.Target.Position = content.WorldPosition.XYZ(unit.Z);
            if (_removeOnDistanceClose && marker.DistanceTo(unit.XY()) < _closeDistanceThreshold) _reached.Add(id);
        }
        // Done after the loop, since a deselection can come back through
        // OnNavigationContentDeselected and remove entries from the dictionary being walked.
        foreach (var id in _reached) _miniMapGlobalPersistent.RemoveSelectedNavigationContent(id);
        _reached.Clear();
    }

    sealed record Marker(PlayerNavigationAssistRequest Request, Transform Target)
    {
        /// <summary>Null while the content is not registered. The target then stays at its last position.</summary>
        public MiniMapContent? Content { get; set; }

        /// <summary>
        /// With bounds, the distance is to their nearest point and is 0 inside. For bounds from (0,
        /// 0) to (4, 2) and the unit at (6, 1), the clamped point is (4, 1) and the distance 2,
        /// which is not below a threshold of 1.
        /// </summary>
        public float DistanceTo(Vector2 point) => Vector2.Distance(point,
            Content?.Positioning.WorldBounds is { } bounds ? Vector2.Clamp(point, bounds.Min, bounds.Max) : Target.Position.XY());
    }
}
