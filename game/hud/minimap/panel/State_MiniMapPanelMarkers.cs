namespace Blastrix;

/// <summary>
/// Lets the player mark one icon of the minimap, by clicking it or with the button that marks the icon nearest to the middle. The
/// indicators always follow the saved selection.
/// </summary>
public class State_MiniMapPanelMarkers : MonoStateComponent
{
    const float ButtonPopSeconds = 0.25f;

    [Authored, Resolved] DSGetter<DS_MiniMapGlobalPersistent> _miniMapGlobal = DSGetter<DS_MiniMapGlobalPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MiniMapPanel> _miniMapPanel = new();
    [Authored] SceneObject? _selectedIndicatorBlueprint;
    /// <summary>A press that moves further than this, in screen points, is a drag.</summary>
    [Authored] float _clickThreshold = 18;
    [Authored] Label? _markerCountText;
    /// <summary>Surrounds the icon that the mark button would mark.</summary>
    [Authored] RectTransform _cursor;

    readonly Dictionary<MiniMapContent, SceneObject> _selectionIndicators = [];
    Vector2? _pointerDownPosition;
    MiniMapContent? _nearest;
    /// <summary>
    /// The middle of the view when a click set the marker. The mark button is disabled until the view moves, or Enter would move the marker
    /// right away.
    /// </summary>
    Vector2? _clickedView;
    int _shownCount;

    DS_MiniMapGlobalPersistent MiniMapGlobalPersistent => _miniMapGlobal.Required;
    DS_MiniMapPanel MiniMapPanel => _miniMapPanel.Required;
    HashSet<string>? SelectedIDs => MiniMapGlobalPersistent.GetSelectedNavigationContentsForActiveMap();

    protected override void OnEnter()
    {
        base.OnEnter();
        MiniMapPanel.ScrollArea.onPointerDown += OnScrollPointerDown;
        MiniMapPanel.ScrollArea.onPointerUp += OnScrollPointerUp;
        MiniMapPanel.RemoveAllMarkersButton?.Clicked += RemoveAllMarkers;
        MiniMapPanel.MarkButton.Clicked += MarkNearest;
        (_pointerDownPosition, _clickedView, _shownCount) = (null, null, -1);
        Sync();
        RegisterUpdate(UpdateMode.LateUpdate, Sync); // after the icons have been placed
    }

    protected override void OnExit()
    {
        base.OnExit();
        MiniMapPanel.ScrollArea.onPointerDown -= OnScrollPointerDown;
        MiniMapPanel.ScrollArea.onPointerUp -= OnScrollPointerUp;
        MiniMapPanel.RemoveAllMarkersButton?.Clicked -= RemoveAllMarkers;
        MiniMapPanel.MarkButton.Clicked -= MarkNearest;
        foreach (var content in _selectionIndicators.Keys) RemoveSelectionIndicator(content);
    }

    public void RemoveAllMarkers() => MiniMapGlobalPersistent.ClearSelectedNavigationContents();

    void OnScrollPointerDown(PointerEvent pointer) => _pointerDownPosition = pointer.Position;

    void OnScrollPointerUp(PointerEvent? pointer)
    {
        var pressed = _pointerDownPosition;
        _pointerDownPosition = null;
        if (pointer is null || pressed is not { } start || Vector2.Distance(start, pointer.Position) > _clickThreshold) return;
        if (FindTopMostContent(pointer.Position, pointer.Camera) is not { } icon) return;
        ToggleSelection(icon);
        _clickedView = MiniMapPanel.FocusedWorldPosition;
    }

    void MarkNearest() => ToggleSelection(_nearest);

    MiniMapContent? FindTopMostContent(Vector2 screenPosition, Camera? eventCamera)
    {
        (MiniMapContent? Content, int Index) top = (null, -1);
        foreach (var (content, icon) in MiniMapPanel.MiniMapContentList)
        {
            if (!icon.IsAlive() || !icon.IsActive || icon.transform is not RectTransform rect) continue;
            if (!ScreenPoints.TryToLocal(rect, screenPosition, eventCamera, out var local) || !rect.Rect.Contains(local)) continue;
            if (rect.SiblingIndex >= top.Index) top = (content, rect.SiblingIndex);
        }
        return top.Content;
    }

    void ToggleSelection(MiniMapContent? content)
    {
        if (MiniMapPanel.IsScrollBlocked || content?.ContentID is not { Length: > 0 } id) return;
        if (SelectedIDs?.Contains(id) is true)
        {
            SetSelection(id, false);
            return;
        }
        // Includes markers outside the view.
        foreach (var other in SelectedIDs?.ToArray() ?? []) SetSelection(other, false);
        SetSelection(id, true);
    }

    void SetSelection(string id, bool isSelected)
    {
        var markers = MiniMapGlobalPersistent;
        Log.Info((isSelected ? markers.AddSelectedNavigationContent(id) : markers.RemoveSelectedNavigationContent(id))
            ? $"[MiniMapMarkers] SetSelection: {(isSelected ? "Selected" : "Deselected")} '{id}'. Local count: {SelectedIDs!.Count}"
            : $"[MiniMapMarkers] SetSelection: SaveSelectionToGlobalData failed for '{id}'. Skipping.");
    }

    void Sync()
    {
        var (icons, selected) = (MiniMapPanel.MiniMapContentList, SelectedIDs);
        // Icons are pooled: remove an indicator from an icon that now shows another content.
        foreach (var (content, indicator) in _selectionIndicators)
            if (!IsMarked(content) || !icons.TryGetValue(content, out var icon) || !indicator.IsAlive()
                || indicator.transform.Parent != icon.transform)
                RemoveSelectionIndicator(content);
        foreach (var (content, icon) in icons)
            if (IsMarked(content)) SyncSelectionIndicator(content, icon);
        // Draw the icon that a tutorial points at last, so that no icon nearby covers it and takes the click.
        if (MiniMapPanel.SuggestedContent is { } suggested && icons.TryGetValue(suggested, out var top)) top.transform.SetAsLastSibling();
        UpdateMarkerCountText(selected?.Count ?? 0);
        UpdateCursor();

        bool IsMarked(MiniMapContent content) => content.ContentID is { } id && selected is not null && selected.Contains(id);
    }

    void SyncSelectionIndicator(MiniMapContent content, SceneObject icon)
    {
        if (_selectedIndicatorBlueprint is null || _selectionIndicators.ContainsKey(content)) return;
        var indicator = _selectionIndicators[content] = Objects.Clone(_selectedIndicatorBlueprint, icon.transform);
        ((RectTransform)indicator.transform).AnchoredPosition = Vector2.Zero;
        icon.transform.SetAsLastSibling(); // so that no other icon covers the pin
    }

    void RemoveSelectionIndicator(MiniMapContent content)
    {
        if (!_selectionIndicators.Remove(content, out var indicator) || !indicator.IsAlive()) return;
        indicator.SetActive(false);
        Objects.Destroy(indicator);
    }

    void UpdateMarkerCountText(int count)
    {
        if (count == _shownCount) return;
        _shownCount = count;
        _markerCountText?.Text = $"({count})";
        if (MiniMapPanel.RemoveAllMarkersButton?.sceneObject is not { } button || button.ActiveSelf == count > 0) return;
        button.SetActive(count > 0);
        if (count == 0) return;
        button.transform.LocalScale = Vector3.Zero;
        button.transform.ScaleTo(1, ButtonPopSeconds).Eased(Ease.OutBack);
    }

    void UpdateCursor()
    {
        if (_clickedView != MiniMapPanel.FocusedWorldPosition || SelectedIDs is not { Count: > 0 }) _clickedView = null;
        // Nothing can be marked while the view scrolls by itself.
        _nearest = _clickedView is null && !MiniMapPanel.IsScrollBlocked ? FindNearest() : null;
        if (_nearest?.ContentID is { } id && SelectedIDs?.Contains(id) is true) _nearest = null;
        _cursor.sceneObject.SetActive(_nearest is not null);
        MiniMapPanel.MarkButton.sceneObject.SetActive(_nearest is not null);
        if (_nearest is not null)
            _cursor.AnchoredPosition = ((RectTransform)MiniMapPanel.MiniMapContentList[_nearest].transform).AnchoredPosition;
    }

    MiniMapContent? FindNearest()
    {
        var (focus, found, least) = (MiniMapPanel.FocusedWorldPosition, default(MiniMapContent), float.MaxValue);
        foreach (var (content, icon) in MiniMapPanel.MiniMapContentList)
        {
            var width = ((RectTransform)icon.transform).Rect.Width;
            if (width <= 0) continue; // the mouse cannot mark it either
            // A place with a badge wins against an unnamed glint that is only slightly nearer.
            var distance = content == MiniMapPanel.SuggestedContent ? -1
                : Vector2.DistanceSquared(content.WorldPosition, focus) / (width * width);
            if (distance < least) (found, least) = (content, distance);
        }
        return found;
    }
}
