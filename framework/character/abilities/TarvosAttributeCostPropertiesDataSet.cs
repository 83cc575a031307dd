/*
 * Charges attributes for the life of an ability. The data set holds a list of costs and either
 * hooks them to its own actor's begin and end events or leaves those calls to other code. Each
 * cost pays once at its start, then on every update through a static event, and once more at its
 * end. That static event holds a running cost until EndIfNot, so each start needs its end.
 */
namespace Norvane;

/// <summary>What an ability costs its user, in attributes such as stamina.</summary>
[Toolkit]
public class TarvosAttributeCostPropertiesDataSet : DataSet
{
    /// <summary>If true, the costs are applied when its own actor begins and ends.</summary>
    [Authored] bool _autoHandleForThisActor;
    [Authored] List<AbilityAttributeCostHandler> _costHandlers = [];

    /// <summary>
    /// Replace the list only while none of its costs is running, because OnCancelOrFinish ends just
    /// those in the current list.
    /// </summary>
    public List<AbilityAttributeCostHandler> CostHandlers { get => _costHandlers; set => _costHandlers = value; }

    protected override void OnInitializeInstanceData(IDataSetContext context)
    {
        base.OnInitializeInstanceData(context);
        if (!_autoHandleForThisActor) return;
        Actor!.onActorBegin += OnActorBegin;
        Actor.onActorCancelOrFinish += OnCancelOrFinish;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        if (!_autoHandleForThisActor || context is not IActor actor) return;
        actor.onActorBegin -= OnActorBegin;
        actor.onActorCancelOrFinish -= OnCancelOrFinish;
    }

    /// <summary>
    /// True for an empty list. Each cost is compared on its own, without a sum: two that require 30
    /// and 40 of one attribute both pass at 40.
    /// </summary>
    public bool ValidateStartingCosts(IDataSetContext context) => _costHandlers.TrueForAll(cost => cost.HasEnoughOnContext(context));

    public void OnActorBegin(IActor actor)
    {
        foreach (var cost in _costHandlers) cost.StartIfNot(Actor!);
    }

    public void OnCancelOrFinish(UsableActorEventArgs args)
    {
        foreach (var cost in _costHandlers) cost.EndIfNot(Actor!);
    }
}

/// <summary>Reduces one attribute of the final user: at the start, every second, and at the end.</summary>
public class AbilityAttributeCostHandler
{
    [Authored] DSGetter<NumericAttributeDataSet> _attribute = new(DataSetInstallType.Key, DataSetAddressType.FinalUser);
    /// <summary>
    /// Only compared, never paid. With 20 required and a starting cost of 5, a user at exactly 20
    /// may start and is left with 15.
    /// </summary>
    [Authored] float _requiredAmountToStart;
    [Authored] float _startingCost;
    [Authored] float _perSecondUsageCost;
    [Authored] float _endingCost;
    /// <summary>
    /// Makes repeated calls harmless: a second start or a second end pays nothing.
    /// </summary>
    bool _isRunning;
    IActor? _currentActor;

    public float RequiredAmountToStart => _requiredAmountToStart;
    public float StartingCost => _startingCost;
    public float PerSecondUsageCost => _perSecondUsageCost;
    public float EndingCost => _endingCost;

    public bool HasEnoughOnContext(IDataSetContext context) => _attribute.GetDataSet(context)!.Current >= _requiredAmountToStart;

    public void StartIfNot(IActor abilityActor)
    {
        if (_isRunning) return;
        (_isRunning, _currentActor) = (true, abilityActor);
        // Subscribe first: paying may end the ability, which unsubscribes again.
        StaticUpdater.onUpdate += OnUpdate;
        Pay(abilityActor, _startingCost);
    }

    public void EndIfNot(IActor abilityActor)
    {
        if (!_isRunning) return;
        // Cleared before the payment, so that an end triggered by the payment itself returns at
        // the check above instead of paying twice.
        _isRunning = false;
        StaticUpdater.onUpdate -= OnUpdate;
        Pay(abilityActor, _endingCost);
    }

    /// <summary>
    /// 10 per second with a Delta of 0.02 takes 0.2 in this update.
    /// </summary>
    void OnUpdate() => Pay(_currentActor!, _perSecondUsageCost * Clock.Delta);
    /// <summary>
    /// Sets no lower limit here, and a negative cost adds to the attribute.
    /// </summary>
    void Pay(IActor ability, float cost) => _attribute.GetDataSet(ability)!.Current -= cost;
}
