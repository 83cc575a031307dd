namespace Blastrix;

/// <summary>Adds a boost on entry, and removes it on exit or when its time is up.</summary>
public class State_AddBlastrixBoostInstance : MonoStateComponent
{
    [Authored, Resolved(Optional = true)] DSGetter<IBoostContainer> _boostDataset = new();
    [Authored] bool _getBoostFromVariable;
    [Authored] BoostInstanceData? _boostInstanceData;
    [Authored] DSVarGetter<BoostInstanceData> _boostInstanceDataVariable = new();

    protected override void OnGetData()
    {
        base.OnGetData();
        if (!_getBoostFromVariable) return;
        _boostInstanceDataVariable.GetDataSet(Actor);
        _boostInstanceData = _boostInstanceDataVariable.Value;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_boostDataset.Data is { } container && _boostInstanceData is { } boost)
        {
            boost.RemainingTime = boost.MaxDuration;
            container.AddBoostInstance(boost);
            UntilExit(() => container.RemoveBoostInstance(boost));
            UntilExit(StopAllRoutines);
            if (boost.IsTimeLimited) StartRoutine(BoostTimerRoutine(container, boost));
        }
        // Call it last: a sequence exits a finished state at once, which must remove the boost.
        FinishIfNot();
    }

    static IEnumerator BoostTimerRoutine(IBoostContainer container, BoostInstanceData boost)
    {
        yield return boost.CountDown();
        container.RemoveBoostInstance(boost);
    }
}

/// <summary>
/// Adds the boost in its variable while it runs, and stops when the boost's time is up.
/// </summary>
public class Actor_BlastrixBoostAdder : Actor
{
    [Authored] DSGetter<IBoostContainer> _boostContainerToAdd = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] RefVar<BoostInstanceData?> _boostInstanceData = new();
    IBoostContainer? _container;

    public BoostInstanceData? BoostInstanceData => _boostInstanceData.Value;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_boostInstanceData);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        if (BoostInstanceData is not { } boost || !_boostContainerToAdd.TryGetDataSet(this, out _container))
        {
            StopIfNot();
            return;
        }
        // Set it first, because displays read the time when the boost is activated.
        if (boost.IsTimeLimited) boost.RemainingTime = boost.MaxDuration;
        _container.AddBoostInstance(boost);
        if (boost.IsTimeLimited) StartRoutine(BoostTimerRoutine(boost));
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        if (BoostInstanceData is { } boost) _container?.RemoveBoostInstance(boost);
        _container = null;
    }

    IEnumerator BoostTimerRoutine(BoostInstanceData boost)
    {
        yield return boost.CountDown();
        StopIfNot();
    }
}
