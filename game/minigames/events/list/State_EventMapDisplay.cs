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
    static DS_EventMapGlobalPersistent Events => GlobalServices.GetService<IEventMapProvider>().GlobalPersistent;
    PersistentEventMapInfo MapInfo { get => Events.EvaluatedEvents[Display.Index]; set => Events.EvaluatedEvents[Display.Index] = value; }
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
            Display.RemainingTimeTexts.Write((MapInfo.EventStartTime - Clock.LocalTime).FormatDuration());
            yield return _minute;
        }
    }

    void OnEnterButton()
    {
        var (price, info) = (RequiredTicketCount, MapInfo);
        if (!IsAffordable) return;
        _eventMapGlobal.Required.ActiveEventMapItem = _itemKeyDataset.Value;
        // Nothing is paid if another map is already being loaded.
        if (!_mapRequest.TryStartSequencedEvent(Actor, null, new(_eventMapItem.LoadedMap))) return;
        if (info.EventEnterCount++ == 0) info.EventFirstEnterTime = Clock.LocalTime;
        MapInfo = info;
        var record = Events.CompletedEvents.IndexOf(info);
        if (record < 0) Events.CompletedEvents.Add(info);
        else Events.CompletedEvents[record] = info;
        Events.SaveData(null);
        DefaultPlayerInventory.RemoveItem(Display.TicketKey, price, saveImmediately: true);
    }
}
