using Registry = Blastrix.DS_PlayerNavigationAssistGlobal;

namespace Blastrix;

/// <summary>Whether a source requests arrows or disables all arrows.</summary>
public enum NavigationModificationType { Add = 0, DisableNavigation = 1 }

/// <summary>Requests arrows, or disables them, while it is enabled.</summary>
public class NavigationAssistBehaviour : Component
{
    [Authored] NavigationModificationType _modificationType;
    [Authored] NavigationAssistType[] _assistTypes = [NavigationAssistType.IndicatorArrowOnPlayer];
    /// <summary>Null points at this object.</summary>
    [Authored] Transform? _target;
    [Authored] float _registerDelay;
    NavigationClaim? _cachedRequest;
    Routine? _registerRoutine;

    protected override void WhenEnabled()
    {
        DataSetRegistry<Registry>.RegisterDataChanged(OnRegistryChanged);
        Register(GlobalDataSets.TryGetDataSet<Registry>());
    }

    protected override void WhenDisabled()
    {
        DataSetRegistry<Registry>.UnRegisterDataChanged(OnRegistryChanged);
        Unregister();
    }

    void OnRegistryChanged(DataChangeArgs<Registry> change)
    {
        Unregister();
        Register(change.NewData);
    }

    void Register(Registry? registry)
    {
        if (registry is not null) _registerRoutine = StartRoutine(RegisterAfterDelay(registry));
    }

    IEnumerator RegisterAfterDelay(Registry registry)
    {
        if (_registerDelay > 0) yield return Wait.Seconds(_registerDelay);
        _cachedRequest = new(registry, this, _modificationType, _assistTypes, _target);
    }

    void Unregister()
    {
        StopRoutine(_registerRoutine);
        _cachedRequest?.Withdraw();
        _cachedRequest = null;
    }
}

/// <summary>Requests arrows, or disables them, while something that passes the trigger's filter is inside.</summary>
public class TriggerArea_NavigationAssist : TriggerArea2D
{
    [Authored] NavigationModificationType _modificationType;
    [Authored] NavigationAssistType[] _assistTypes = [NavigationAssistType.IndicatorArrowOnPlayer];
    /// <summary>Null points at this object.</summary>
    [Authored] Transform? _target;
    NavigationClaim? _cachedRequest;

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        DataSetRegistry<Registry>.RegisterDataChanged(OnRegistryChanged);
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        DataSetRegistry<Registry>.UnRegisterDataChanged(OnRegistryChanged);
        Unregister();
    }

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        // Triggers are reported to disabled components too.
        if (IsActiveAndEnabled && GlobalDataSets.TryGetDataSet<Registry>(out var registry))
            _cachedRequest ??= new(registry, this, _modificationType, _assistTypes, _target);
    }

    protected override void OnExitPassed(Collider other, IActor? actor)
    {
        base.OnExitPassed(other, actor);
        if (TriggeredActors.Count == 0) Unregister();
    }

    void OnRegistryChanged(DataChangeArgs<Registry> change) => Unregister();

    void Unregister()
    {
        _cachedRequest?.Withdraw();
        _cachedRequest = null;
    }
}

/// <summary>Requests an arrow for each actor in a detection area, or disables the arrows until the last actor has left.</summary>
[Toolkit]
public class NavigationAssistActorDetectingArea : Component
{
    [Authored] ActorDetectingArea _actorDetectingArea;
    [Authored] NavigationModificationType _modificationType;
    [Authored] NavigationAssistType[] _assistTypes = [NavigationAssistType.IndicatorArrowOnPlayer];
    /// <summary>Null points at this object.</summary>
    [Authored] Transform? _target;
    readonly Dictionary<IActor, NavigationClaim> _actorRequests = [];

    protected override void WhenEnabled()
    {
        _actorDetectingArea.onActorEnter += OnActorEnter;
        _actorDetectingArea.onActorExit += OnActorExit;
        DataSetRegistry<Registry>.RegisterDataChanged(OnRegistryChanged);
        foreach (var actor in _actorDetectingArea.DetectedActors) OnActorEnter(actor, null);
    }

    protected override void WhenDisabled()
    {
        _actorDetectingArea.onActorEnter -= OnActorEnter;
        _actorDetectingArea.onActorExit -= OnActorExit;
        DataSetRegistry<Registry>.UnRegisterDataChanged(OnRegistryChanged);
        WithdrawAll();
    }

    void OnActorEnter(IActor actor, Collider? collider)
    {
        if (!_actorRequests.ContainsKey(actor) && GlobalDataSets.TryGetDataSet<Registry>(out var registry))
            _actorRequests[actor] = new(registry, this, _modificationType, _assistTypes, _target);
    }

    void OnActorExit(IActor actor, Collider? collider)
    {
        if (!_actorRequests.Remove(actor, out var claim)) return;
        // The registry contains a disabling source only once, whatever the number of actors.
        if (_modificationType == NavigationModificationType.Add || _actorRequests.Count == 0) claim.Withdraw();
    }

    void OnRegistryChanged(DataChangeArgs<Registry> change) => WithdrawAll();

    void WithdrawAll()
    {
        foreach (var claim in _actorRequests.Values) claim.Withdraw();
        _actorRequests.Clear();
    }
}

/// <summary>Registers a source when it is created, and remembers what to withdraw from which registry.</summary>
sealed class NavigationClaim
{
    readonly Registry _registry;
    readonly Component _source;
    readonly PlayerNavigationAssistRequest? _request;

    public NavigationClaim(Registry registry, Component source, NavigationModificationType modification, NavigationAssistType[] assistTypes,
        Transform? target)
    {
        (_registry, _source) = (registry, source);
        if (modification == NavigationModificationType.DisableNavigation) registry.AddNavigationDisableRequester(source);
        else registry.AddNavigationAssist(_request = new(assistTypes, target ?? source.transform, source));
    }

    public void Withdraw()
    {
        if (_request is null) _registry.RemoveNavigationDisableRequester(_source);
        else _registry.RemoveNavigationAssist(_request);
    }
}
