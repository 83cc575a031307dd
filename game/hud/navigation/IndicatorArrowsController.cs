namespace Blastrix;

/// <summary>Shows an arrow for each of the nearest navigation requests of one kind. Subclasses place the arrows.</summary>
public abstract class IndicatorArrowsController : ActorBehaviour
{
    [Authored] SceneObject _arrowBlueprint;
    [Authored] int _maxVisibleArrows = 3;
    readonly Dictionary<PlayerNavigationAssistRequest, SceneObject> _arrowInstances = [];
    readonly List<PlayerNavigationAssistRequest> _sortedRequests = [], _visibleRequests = [], _requestsToRemove = [];
    readonly Comparison<PlayerNavigationAssistRequest> _nearestFirst;
    DS_PlayerNavigationAssistGlobal? _registry;
    protected Transform _playerTransform = null!;

    protected IndicatorArrowsController() => _nearestFirst = (a, b) => SquaredDistance(a).CompareTo(SquaredDistance(b));

    protected abstract NavigationAssistType Kind { get; }
    protected abstract Transform ArrowParent { get; }

    protected override void OnBehaviourReadyToStop()
    {
        StopPointing();
        base.OnBehaviourReadyToStop();
    }

    protected void StartPointing()
    {
        StopPointing();
        if (!GlobalDataSets.TryGetDataSet(out _registry)) return;
        _registry.onNavigationAssistAdded += OnAssistAdded;
        _registry.onNavigationAssistRemoved += OnAssistRemoved;
        _registry.onNavigationDisabledChanged += OnDisabledChanged;
        OnDisabledChanged(_registry.IsNavigationDisabled);
        RegisterUpdate(UpdateMode.LateUpdate, OnLateUpdate);
    }

    protected void StopPointing()
    {
        if (_registry is null) return;
        _registry.onNavigationAssistAdded -= OnAssistAdded;
        _registry.onNavigationAssistRemoved -= OnAssistRemoved;
        _registry.onNavigationDisabledChanged -= OnDisabledChanged;
        _registry = null;
        UnregisterUpdate(UpdateMode.LateUpdate, OnLateUpdate);
        DestroyAllArrows();
    }

    /// <summary>Called once per frame, before the arrows are placed.</summary>
    protected virtual void Follow() { }
    protected abstract void Place(SceneObject arrow, Vector3 target);

    protected static Vector2 DirectionOf(Vector2 way) => way.Length() > 0.00001f ? Vector2.Normalize(way) : Vector2.Zero;
    protected static Quaternion TurnedBy(float radians) => Quaternion.CreateFromAxisAngle(Vector3.UnitZ, radians);

    void OnAssistAdded(PlayerNavigationAssistRequest request)
    {
        if (request.AssistTypes.Contains(Kind) && !_sortedRequests.Contains(request)) _sortedRequests.Add(request);
    }

    void OnAssistRemoved(PlayerNavigationAssistRequest request)
    {
        _sortedRequests.Remove(request);
        _visibleRequests.Remove(request);
        DestroyArrow(request);
    }

    void OnDisabledChanged(bool isDisabled)
    {
        if (isDisabled) DestroyAllArrows();
        else _registry!.NavigationAssists.ForEach(OnAssistAdded);
    }

    void OnLateUpdate()
    {
        if (_registry is not { IsNavigationDisabled: false }) return;
        Follow();
        ChooseNearest(MathF.Max(_registry.MinDistance, 0));

        _requestsToRemove.Clear();
        foreach (var request in _arrowInstances.Keys)
            if (!_visibleRequests.Contains(request)) _requestsToRemove.Add(request);
        foreach (var request in _requestsToRemove) DestroyArrow(request);

        foreach (var request in _visibleRequests)
        {
            if (!_arrowInstances.TryGetValue(request, out var arrow) || !arrow.IsAlive())
                _arrowInstances[request] = arrow = Objects.Clone(_arrowBlueprint, ArrowParent);
            Place(arrow, request.Target!.Position);
        }
    }

    void ChooseNearest(float minDistance)
    {
        _sortedRequests.Sort(_nearestFirst);
        _visibleRequests.Clear();
        foreach (var request in _sortedRequests)
            if (_visibleRequests.Count < _maxVisibleArrows && request.Target.IsAlive()
                && SquaredDistance(request) >= minDistance * minDistance)
                _visibleRequests.Add(request);
    }

    float SquaredDistance(PlayerNavigationAssistRequest request) =>
        request.Target.IsAlive() ? Vector2.DistanceSquared(request.Target.Position.XY(), _playerTransform.Position.XY()) : float.MaxValue;

    void DestroyArrow(PlayerNavigationAssistRequest request)
    {
        if (_arrowInstances.Remove(request, out var arrow) && arrow.IsAlive()) Objects.Destroy(arrow);
    }

    void DestroyAllArrows()
    {
        foreach (var request in _sortedRequests) DestroyArrow(request);
        _sortedRequests.Clear();
        _visibleRequests.Clear();
    }
}
