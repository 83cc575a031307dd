namespace Blastrix;

/// <summary>The registry of everything on the minimap and in the depth strip.</summary>
public class DS_MiniMapGlobal : DataSet<DS_MiniMapGlobal>
{
    /// <summary>Canvas units of the minimap panel per world unit.</summary>
    public static readonly Vector2 MinimapPanelUIUnitMultiplier = new(30, 30);

    /// <summary>The abilities that unlock the minimap and the sonar. Null counts as unlocked.</summary>
    public ItemKeyProvider? MiniMapAbilityKey, SonarAbilityKey;

    public event Action<MiniMapContent>? OnMiniMapContentAdded;
    /// <summary>The content still has its ID and position during this event. Afterwards it is cleared and reused.</summary>
    public event Action<MiniMapContent>? OnMiniMapContentRemoved;
    public event Action<ItemKeyProvider, Vector2Int>? OnMinimapFocusRequestedPointAdded, OnMinimapFocusRequestedPointRemoved;

    public Dictionary<IActor, MiniMapContent> MiniMapActorContent { get; } = [];
    /// <summary>Does not include the contents that were added by actor.</summary>
    public Dictionary<string, MiniMapContent> MiniMapIDContent { get; } = [];
    /// <summary>Objects that have requested a notification on the minimap button.</summary>
    public SignalingDictionary<object, MinimapNotificationType> MinimapNotificationRequesters { get; } = new();
    /// <summary>For each map, the cells that the panel should scroll to, oldest first.</summary>
    public Dictionary<ItemKeyProvider, List<Vector2Int>> MinimapFocusRequestedPoints { get; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        MinimapNotificationRequesters.InitializeIfNot();
    }

    public DS_LockedItem MiniMapLock => MiniMapAbilityKey?.GetDataSet<DS_LockedItem>() ?? new();

    /// <summary>Includes the contents that were added by actor, so it is too slow to call every frame.</summary>
    public MiniMapContent? FindContentById(string contentId) =>
        MiniMapIDContent.GetValueOrDefault(contentId)
        ?? MiniMapActorContent.Values.FirstOrDefault(content => content.ContentID == contentId);

    /// <summary>
    /// Returns the actor's content unchanged if it already has one. An empty ID is generated from those of the map and the actor.
    /// </summary>
    public T AddMiniMapContent<T>(IActor actor, SceneObject? blueprint, MiniMapContentPosition worldBounds, string? contentID = null,
        MiniMapContentTag tags = default, SceneObject? customInGamePanelDisplay = null) where T : MiniMapContent, new()
    {
        if (MiniMapActorContent.TryGetValue(actor, out var known)) return (T)known;
        if (string.IsNullOrEmpty(contentID)) contentID = DS_MapLoad.GlobalSingle.ActiveMapItem!.ActorsCategoryID + "_" + actor.ActorID;

        var content = MiniMapContentPool<T>.Retrieve(blueprint, worldBounds, contentID, tags, customInGamePanelDisplay, actor);
        MiniMapActorContent[actor] = content;
        OnMiniMapContentAdded?.Invoke(content);
        return content;
    }

    /// <summary>Returns the content unchanged if the ID is already registered.</summary>
    public T AddMiniMapContent<T>(string id, SceneObject? blueprint, MiniMapContentPosition worldBounds, MiniMapContentTag tags = default,
        SceneObject? customInGamePanelDisplay = null) where T : MiniMapContent, new()
    {
        if (MiniMapIDContent.TryGetValue(id, out var known)) return (T)known;

        var content = MiniMapContentPool<T>.Retrieve(blueprint, worldBounds, id, tags, customInGamePanelDisplay, null);
        MiniMapIDContent[id] = content;
        OnMiniMapContentAdded?.Invoke(content);
        return content;
    }

    public void RemoveMiniMapContent<T>(IActor actor) where T : MiniMapContent, new()
    {
        if (MiniMapActorContent.Remove(actor, out var content)) Release((T)content);
    }

    public void RemoveMiniMapContent<T>(string id) where T : MiniMapContent, new()
    {
        if (MiniMapIDContent.Remove(id, out var content)) Release((T)content);
    }

    void Release<T>(T content) where T : MiniMapContent, new()
    {
        // Return it to the pool after the event, or a listener that adds a content could get this one.
        content.Hide();
        OnMiniMapContentRemoved?.Invoke(content);
        MiniMapContentPool<T>.ReturnToPool(content);
    }

    public static T AddContent<T>(IActor actor, SceneObject? blueprint, MiniMapContentPosition worldBounds, string? contentID = null,
        MiniMapContentTag tags = default, SceneObject? customInGamePanelDisplay = null) where T : MiniMapContent, new() =>
        GlobalSingle.AddMiniMapContent<T>(actor, blueprint, worldBounds, contentID, tags, customInGamePanelDisplay);

    public static T AddContent<T>(string id, SceneObject? blueprint, MiniMapContentPosition worldBounds, MiniMapContentTag tags = default,
        SceneObject? customInGamePanelDisplay = null) where T : MiniMapContent, new() =>
        GlobalSingle.AddMiniMapContent<T>(id, blueprint, worldBounds, tags, customInGamePanelDisplay);

    public static void RemoveContent<T>(IActor actor) where T : MiniMapContent, new() => GlobalSingle.RemoveMiniMapContent<T>(actor);
    public static void RemoveContent<T>(string id) where T : MiniMapContent, new() => GlobalSingle.RemoveMiniMapContent<T>(id);

    public void AddFocusRequestedPoint(ItemKeyProvider? mapKey, Vector2Int point)
    {
        if (mapKey is null) return;
        if (!MinimapFocusRequestedPoints.TryGetValue(mapKey, out var points)) MinimapFocusRequestedPoints[mapKey] = points = [];
        if (points.Contains(point)) return;
        points.Add(point);
        OnMinimapFocusRequestedPointAdded?.Invoke(mapKey, point);
    }

    public void RemoveFocusRequestedPoint(ItemKeyProvider? mapKey, Vector2Int point)
    {
        if (mapKey is not null && MinimapFocusRequestedPoints.TryGetValue(mapKey, out var points) && points.Remove(point))
            OnMinimapFocusRequestedPointRemoved?.Invoke(mapKey, point);
    }

    public void AddFocusRequestedPoint(ItemKeyProvider? mapKey, Vector2 pointFloat) => AddFocusRequestedPoint(mapKey, CellOf(pointFloat));
    public void RemoveFocusRequestedPoint(ItemKeyProvider? mapKey, Vector2 pointFloat) =>
        RemoveFocusRequestedPoint(mapKey, CellOf(pointFloat));

    static Vector2Int CellOf(Vector2 point) => new(point.X.FloorToInt(), point.Y.FloorToInt());
}

public enum MinimapNotificationType { Regular, Important }

public class MNF_MiniMapGlobal : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MiniMapGlobal> _miniMapGlobal = new();

    public override void OnInstallManifestData(IActor? actor) => _miniMapGlobal.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_miniMapGlobal];
}
