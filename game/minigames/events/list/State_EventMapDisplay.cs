namespace Blastrix;

/// <summary>An event's card: counts down until the event starts, and then lets the player enter it, the first time for free.</summary>
public class State_EventMapDisplay : ItemKeyOwnerBaseState
{
    /// <summary>The most tickets that an entry costs.</summary>
    const int HighestPrice = 3;
    static readonly Wait _minute = Wait.RealSeconds(60);

    [Authored, Resolved] DSGetter<DS_EventMapDisplay> _display = new();
    [Authored, Resolved] DSGetter<DS_EventMapGlobal> _eventMapGlobal = DSGetter<DS_EventMapGlobal>.SingleGlobal();
    [Authored] AsyncEventField<MapRequestArgs> _mapRequest = new();
    DS_EventMapItem _eventMapItem = null!;
    IconRequester_Images? _iconRequester;

    DS_EventMapDisplay Display => _display.Required;
    PersistentEventMapInfo MapInfo => GlobalServices.GetService<IEventMapProvider>().GlobalPersistent.EvaluatedEvents[Display.Index];
    int RequiredTicketCount => Math.Min(MapInfo.EventEnterCount, HighestPrice);
    bool IsAffordable => DefaultPlayerInventory.GetItemCount(Display.TicketKey) >= RequiredTicketCount;

    protected override void OnGetData()
    {
        base.OnGetData();
        _eventMapItem = _itemKeyDataset.Value.GetDataSet<DS_EventMapItem>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Display.NameTexts.Write(_eventMapItem.EventName);
        Display.Descriptions.Write(_eventMapItem.Description);
        foreach (var picture in Display.Pictures) picture.Sprite = _eventMapItem.Picture;
        var isOpen = Clock.LocalTime >= MapInfo.EventStartTime;
        Display.LockedGo.SetActive(!isOpen);
        Display.UnlockedGO.SetActive(isOpen);
        if (isOpen) ShowEntry();
        else StartRoutine(CountDown());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _iconRequester?.Release();
    }

    void ShowEntry()
    {
        var isFree = MapInfo.EventEnterCount == 0;
        foreach (var (button, isShown) in new[] { (Display.Button_FreeEnter, isFree), (Display.Button_TicketEnter, !isFree) })
        {
            button.sceneObject.SetActive(isShown);
            button.Clicked += OnEnterButton;
            UntilExit(() => button.Clicked -= OnEnterButton);
        }
        Display.TicketCountText.Write(RequiredTicketCount.ToString());
        Display.Button_TicketEnter.IsInteractable = IsAffordable;

        var reward = _itemKeyDataset.Value.GetDataSet<DS_GivenItem>().GetGivenItem(1);
        _iconRequester = new(Display.RewardImage, reward.Count);
        _iconRequester.Request(reward.ItemKey);
        Display.RewardTexts.Write(reward.Count + "x");
    }

    IEnumerator CountDown()
    {
        while (true)
        {
            Display.RemainingTimeTexts.Write((MapInfo.EventStartTime - Clock.LocalTime).FormatHours("{0}h {1}min"));
            yield return _minute;
        }
    }

    void OnEnterButton()
    {
        // Another map may already be being loaded.
        if (!IsAffordable || !_mapRequest.TryStartSequencedEvent(Actor, null, new(_eventMapItem.LoadedMap))) return;
        var events = _eventMapGlobal.Required;
        (events.ActiveEventMapItem, events.Unpaid) = (_itemKeyDataset.Value, (MapInfo, Display.TicketKey, RequiredTicketCount));
    }
}
