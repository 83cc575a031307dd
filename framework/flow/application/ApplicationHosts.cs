namespace Norvane;

/// <summary>Runs lists of states, on the very first start and each time the application is prepared.</summary>
[Toolkit]
public class ApplicationOperationsHandler : AmbrelApplicationBehaviour
{
    [Authored] List<MonoStateComponent> _firstTimeRun = [];
    [Authored] List<MonoStateComponent> _applicationPrepare = [];

    public override void OnApplicationFirstTimeRun()
    {
        foreach (var state in _firstTimeRun) state.CheckoutInstant(null!);
    }

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        foreach (var state in _applicationPrepare) state.CheckoutInstant(null!);
    }
}

/// <summary>Enters a state when the application is prepared. It never exits.</summary>
[Toolkit]
public class StateSAB : AmbrelApplicationBehaviour
{
    [Authored] MonoStateComponent _monoState;

    public override void OnApplicationPrepare(bool wasPrepared) => _monoState.CheckoutEnter(null!);
}

/// <summary>Begins an actor when the application is prepared.</summary>
[Toolkit]
public class AppFlowActorBeginner : AmbrelApplicationBehaviour
{
    [Authored] bool _canBeNull;
    [Authored] Actor? _actor;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        if (_canBeNull && !_actor.IsAlive()) return;
        _actor!.InitializeIfNot();
        _actor.BeginIfNot();
    }

    protected override void OnValidDestroy()
    {
        if (_canBeNull && !_actor.IsAlive()) return;
        _actor!.StopIfNot();
    }
}
