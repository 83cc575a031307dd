namespace Blastrix;

/// <summary>Shows a reward from a button without a panel: its icons fly from the button to the counter.</summary>
public class State_ObtainShowWithItemFlow : MonoStateComponent
{
    public enum ShowedItemKeyType { Any = 0, Specific = 1, CoinOrTicket = 2 }

    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedPanelShow = new();
    [Authored] ShowedItemKeyType _showedItemKeyType;
    [Authored] ItemKeyProvider? _specificItemKeyProvider;
    [Authored] bool _showOnlyIfSingleItem = true;
    [Authored] CurveMotionScaleType _curveMotionScaleType;
    [Authored] CurveMotionSplineType _curveMotionSplineType;
    [Authored] CurveMotionOrientatingArgs _orientating;

    protected override void OnEnter()
    {
        base.OnEnter();
        _obtainedPanelShow.TryRegisterEvent(Actor, OnShow, ObtainedRequestPriorities.ItemFlow, "Obtained Panel Item Flow");
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _obtainedPanelShow.TryUnregisterEvent(Actor);
    }

    void OnShow(IEventContext? context, ItemObtainShowRequest request)
    {
        var items = request.ItemKeyProviderCountPackArray;
        if (!request.Button.IsAlive()) Skip("Button is null, cannot show item flow.");
        else if (items.Count == 0) Skip("No items obtained, not item flow.");
        else if (_showOnlyIfSingleItem && items.Count > 1) Skip("Multiple items obtained, not item flow.");
        else if (TakeShown(items) is { Length: > 0 } taken)
            StartRoutine(FinishAfter([.. taken.Select(pack => Fly(pack, request.Button.transform))]));
        else Skip("No items to show after filtering, not item flow.");
    }

    void Skip(string reason)
    {
        Log.Info(reason, this);
        _obtainedPanelShow.FinishOperation();
    }

    ItemKeyProviderCountPack[] TakeShown(ItemKeyProviderCountPackArray items)
    {
        var taken = items.Where(pack => IsShown(pack.ItemKey)).ToArray();
        foreach (var pack in taken) items.Remove(pack);
        return taken;
    }

    bool IsShown(ItemKeyProvider item) => _showedItemKeyType switch
    {
        ShowedItemKeyType.Specific => item == _specificItemKeyProvider,
        ShowedItemKeyType.CoinOrTicket => item == DS_BlastrixCurrencyProvider.CoinKey
            || item == DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey,
        _ => true,
    };

    // Each item flies separately, so that the number of icons matches its count, and no counter is updated too early.
    Routine Fly(ItemKeyProviderCountPack pack, Transform from)
    {
        return GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            OrientatingArgs = _orientating,
            MovementArgs = new() { SpawnTransform = from, SplineType = _curveMotionSplineType, ScaleType = _curveMotionScaleType },
            ItemFlowArgs = new()
            {
                GivenItems = [pack],
                SpawnCountRange = new(Math.Min(pack.Count * 0.8f, 30).RoundToInt(), Math.Min(pack.Count * 1.2f, 40).RoundToInt()),
                SpawnPositionRandomnessForAxises = new(75, 50),
                DestinationPositionRandomnessForAxises = new(50, 50),
            },
        });
    }

    IEnumerator FinishAfter(Routine[] flights)
    {
        foreach (var flight in flights) yield return flight;
        _obtainedPanelShow.FinishOperation();
    }
}
