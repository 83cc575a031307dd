namespace Blastrix;

/// <summary>
/// Shows the player's depth and, once there is a sonar, the objects near that depth as a moving strip of small icons. Hidden until the
/// minimap is unlocked.
/// </summary>
public class State_InGamePanelDepthDisplay : MonoStateComponent
{
    /// <summary>An icon of the strip.</summary>
    readonly record struct MiniMapItem(MiniMapContent MapContent, RectTransform MiniMapRepresentation);

    const string FtText = " m";
    const float SecondsBetweenScans = 1;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _blastrixPhysics = new();
    [Authored, Resolved] DSGetter<DS_MiniMapGlobal> _miniMapGlobal = DSGetter<DS_MiniMapGlobal>.SingleGlobal();
    [Authored] Label _depthText;
    [Authored] SceneObject _container;
    [Authored] List<InGameDepthSticks> _sticks = [];
    /// <summary>How far the scale moves per metre.</summary>
    [Authored] float _stickFlowSpeed = 0.25f;
    [Authored] SceneObject? _defaultDepthMeterMinimapContentBlueprint;
    [Authored] Transform? _minimapItemParent;
    /// <summary>The path of the icons. Those above the player are at its start.</summary>
    [Authored] Spline? _minimapItemFollowSpline;
    /// <summary>Objects closer together than this share an icon.</summary>
    [Authored] float _minDistanceBetweenItems = 5;
    [Authored] float _minimapItemDetectedRange = 10;
    readonly Dictionary<int, MiniMapItem> _minimapItems = [];
    readonly List<int> _depthIndexesToRemove = [];
    double _lastContentUpdateTime;
    DS_LockedItem? _minimapAbilityLock, _sonarLock;
    IPlayerDepthProvider _depthProvider = null!;

    DS_MiniMapGlobal MiniMap => _miniMapGlobal.Required;
    Body Unit => _blastrixPhysics.Required.Rigidbody!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _minimapAbilityLock = MiniMap.MiniMapAbilityKey?.GetDataSet<DS_LockedItem>();
        _sonarLock = MiniMap.SonarAbilityKey?.GetDataSet<DS_LockedItem>();
        _depthProvider = GlobalServices.GetService<IPlayerDepthProvider>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        MiniMap.OnMiniMapContentRemoved += OnContentRemoved;
        UntilExit(() => MiniMap.OnMiniMapContentRemoved -= OnContentRemoved);
        var isOpen = IsUnlocked(_minimapAbilityLock);
        _container.SetActive(isOpen);
        if (isOpen) ShowDepth();
        else _minimapAbilityLock!.Lock!.OnCompletedFirstTime += OnMinimapAbilityUnlocked;
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var item in _minimapItems.Values) PutBack(item);
        _minimapItems.Clear();
        if (_minimapAbilityLock?.Lock is { } minimap) minimap.OnCompletedFirstTime -= OnMinimapAbilityUnlocked;
        if (_sonarLock?.Lock is { } sonar) sonar.OnCompletedFirstTime -= OnSonarUnlocked;
    }

    static bool IsUnlocked(DS_LockedItem? ability) => ability?.IsUnlocked ?? true;

    void OnMinimapAbilityUnlocked(string itemKey)
    {
        _minimapAbilityLock!.Lock!.OnCompletedFirstTime -= OnMinimapAbilityUnlocked;
        _container.SetActive(true);
        ShowDepth();
    }

    void OnSonarUnlocked(string itemKey)
    {
        _sonarLock!.Lock!.OnCompletedFirstTime -= OnSonarUnlocked;
        RegisterUpdate(UpdateMode.Update, SonarUpdate);
    }

    void ShowDepth()
    {
        RegisterUpdate(UpdateMode.Update, DepthDisplayUpdate);
        if (IsUnlocked(_sonarLock)) RegisterUpdate(UpdateMode.Update, SonarUpdate);
        else _sonarLock!.Lock!.OnCompletedFirstTime += OnSonarUnlocked;
    }

    void DepthDisplayUpdate()
    {
        var depth = _depthProvider.GetPlayerMultipliedDepth();
        if (_depthProvider.IsAfterRazivodFall(_depthProvider.GetPlayerRawDepth())) _depthText.Set("???" + FtText);
        else _depthText.Write($"{Math.Max(0, depth.RoundToInt())}{FtText}"); // show 0 on the surface and above it
        UpdateStick(depth);
    }

    void UpdateStick(float depth)
    {
        foreach (var stick in _sticks) stick.UpdateDepth(_stickFlowSpeed * depth);
    }

    void SonarUpdate()
    {
        var unitY = Unit.Position.Y;
        if (Clock.Now - _lastContentUpdateTime > SecondsBetweenScans)
        {
            _lastContentUpdateTime = Clock.Now;
            foreach (var content in MiniMap.MiniMapActorContent.Values) CheckIfCanAddMiniMapItem(content, unitY);
            foreach (var content in MiniMap.MiniMapIDContent.Values) CheckIfCanAddMiniMapItem(content, unitY);
        }

        _depthIndexesToRemove.Clear();
        foreach (var (slot, item) in _minimapItems)
        {
            var height = item.MapContent.WorldPosition.Y - unitY;
            if (IsShown(item.MapContent, unitY))
                item.MiniMapRepresentation.Position =
                    _minimapItemFollowSpline!.PointAt((height / _minimapItemDetectedRange).Map(-1, 1, 1, 0)) with { Z = 0 };
            else _depthIndexesToRemove.Add(slot);
        }
        foreach (var slot in _depthIndexesToRemove)
            if (_minimapItems.Remove(slot, out var item)) PutBack(item);
    }

    /// <summary>Contents are pooled: in the next frame, this one may already be in use again.</summary>
    void OnContentRemoved(MiniMapContent content)
    {
        foreach (var (slot, item) in _minimapItems)
            if (item.MapContent == content && _minimapItems.Remove(slot)) PutBack(item);
    }

    void CheckIfCanAddMiniMapItem(MiniMapContent content, float unitY)
    {
        if (!IsShown(content, unitY)) return;
        var slot = (content.WorldPosition.Y / _minDistanceBetweenItems).RoundToInt();
        if (_minimapItems.TryGetValue(slot, out var shown))
        {
            if (shown.MapContent.InGamePanelDisplayPriority >= content.InGamePanelDisplayPriority) return;
            PutBack(shown);
        }

        var picture = GOPool!.Retrieve(content.CustomInGamePanelDisplay ?? _defaultDepthMeterMinimapContentBlueprint!)!;
        var place = (RectTransform)picture.transform;
        place.SetParent(_minimapItemParent);
        (place.LocalPosition, place.LocalRotation, place.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        picture.GetComponent<DepthDisplayMiniMapContent>()!.SetData(content, Unit.transform);
        _minimapItems[slot] = new(content, place);
    }

    bool IsShown(MiniMapContent content, float unitY) =>
        !content.IsInvisibleInSonar && MathF.Abs(content.WorldPosition.Y - unitY) <= _minimapItemDetectedRange;

    static void PutBack(MiniMapItem item) => item.MiniMapRepresentation.GetComponent<GOPoolMember>()!.ReturnToPool();
}
