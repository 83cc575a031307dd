namespace Blastrix;

/// <summary>A request for a marker on a part of the UI, such as a dot on a tab with something new.</summary>
public class PointNotificationRequestArgs(string requestID, SceneObject requestedBlueprint, Action<IActor>? onBeforeStart = null)
{
    public SceneObject RequestedBlueprint = requestedBlueprint;
    public string RequestID = requestID;
    /// <summary>Called with the marker before it begins.</summary>
    public Action<IActor>? onBeforeStart = onBeforeStart;
    /// <summary>The marker, while it is shown.</summary>
    public IActor? SpawnedActor;
}

/// <summary>The markers requested for a part of the UI, whether or not they are visible.</summary>
public class DS_PointNotifications : DataSet
{
    [RunTime] public Dictionary<string, PointNotificationRequestArgs> SpawnedPointNotifications = [];
    [RunTime] public Action<PointNotificationRequestArgs>? onNotificationAdded;

    /// <summary>If the ID is already in use, the first request stays and this returns false.</summary>
    public bool TryAddNotification(PointNotificationRequestArgs request)
    {
        if (!SpawnedPointNotifications.TryAdd(request.RequestID, request)) return false;
        onNotificationAdded?.Invoke(request);
        return true;
    }

    public bool TryRemoveNotification(string id) => TryRemoveNotification(id, out _);

    public bool TryRemoveNotification(string id, [NotNullWhen(true)] out PointNotificationRequestArgs? request)
    {
        if (!SpawnedPointNotifications.Remove(id, out request)) return false;
        DestroyNotificationInstance(request);
        return true;
    }

    public void DestroyNotificationInstance(PointNotificationRequestArgs request)
    {
        if (request.SpawnedActor is not { } marker) return;
        request.SpawnedActor = null;
        if (!marker.IsAlive()) return;
        marker.StopIfNot();
        if (marker.GetComponent<GOPoolMember>() is { } member) member.ReturnToPool();
        else Objects.Destroy(marker.sceneObject);
    }
}

public class MNF_PointNotifications : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_PointNotifications> _pointNotifications = new();

    public override void OnInstallManifestData(IActor? actor) => _pointNotifications.InstallField(actor);
}

/// <summary>Base class for states that request a marker, such as a button at the base. The request ends with the state.</summary>
public abstract class PointNotificationRequestState(string requestID) : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_PointNotifications> _pointNotifications = new();
    [Authored] SceneObject _pointNotificationBlueprint;

    protected override void OnEnter()
    {
        base.OnEnter();
        UntilExit(() => Request(false));
    }

    protected void Request(bool isWanted)
    {
        if (isWanted) _pointNotifications.Required.TryAddNotification(new(requestID, _pointNotificationBlueprint));
        else _pointNotifications.Required.TryRemoveNotification(requestID);
    }
}

/// <summary>Shows the markers while their part of the UI is visible.</summary>
public class State_PointNotificationControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_PointNotifications> _pointNotifications = new();
    [Authored] Transform _spawnPoint;

    public Dictionary<string, PointNotificationRequestArgs> SpawnedPointNotifications =>
        _pointNotifications.Required.SpawnedPointNotifications;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var request in SpawnedPointNotifications.Values.ToArray())
            if (request.SpawnedActor is null) Spawn(request);
        _pointNotifications.Required.onNotificationAdded += Spawn;
        UntilExit(() => _pointNotifications.Required.onNotificationAdded -= Spawn);
    }

    protected override void OnExit()
    {
        foreach (var request in SpawnedPointNotifications.Values.ToArray())
            _pointNotifications.Required.DestroyNotificationInstance(request);
        base.OnExit();
    }

    void Spawn(PointNotificationRequestArgs request)
    {
        try
        {
            var marker = Clone(request.RequestedBlueprint);
            marker.transform.LocalScale = Vector3.One;
            marker.transform.LocalPosition = default;
            var actor = marker.GetComponent<IActor>() ?? throw new InvalidOperationException($"The marker {marker.name} is no actor.");
            actor.UserActor = Actor;
            actor.InitializeIfNot();
            request.SpawnedActor = actor;
            request.onBeforeStart?.Invoke(actor);
            actor.BeginIfNot();
        }
        catch (Exception error) { Log.Exception(error, this); }
    }

    SceneObject Clone(SceneObject blueprint)
    {
        if (blueprint.GetComponent<GOPoolMember>() is null) return Objects.Clone(blueprint, _spawnPoint);
        var marker = GOPool!.Retrieve(blueprint, _spawnPoint.Position, _spawnPoint.Rotation)!;
        marker.transform.SetParent(_spawnPoint);
        return marker;
    }
}
