namespace Blastrix;

public interface IEventMapProvider
{
    DS_EventMapGlobal Global { get; }
    DS_EventMapGlobalPersistent GlobalPersistent { get; }
    /// <summary>Removes past events from the schedule, and adds new ones at its end.</summary>
    void PrepareEvaluatedEvents();
    /// <summary>
    /// Counts the chosen entry and takes its tickets. Call it when the event starts, because the game can end before that.
    /// </summary>
    void PayEntry();
}

/// <summary>Keeps the schedule of the events. It uses cosmetic random numbers, so that the ground does not change.</summary>
public class APS_EventMapProvider : ApplicationMonoService<IEventMapProvider>, IEventMapProvider
{
    /// <summary>The length of the first event of a new schedule, as shares of the others.</summary>
    const float ShortestFirst = 0.5f, LongestFirst = 0.6f;

    [Authored] DSGetter<DS_EventMapGlobal> _eventMapGlobal = DSGetter<DS_EventMapGlobal>.SingleGlobal();
    [Authored] DSGetter<DS_EventMapGlobalPersistent> _eventMapGlobalPersistent = DSGetter<DS_EventMapGlobalPersistent>.SingleGlobal();

    public DS_EventMapGlobal Global => _eventMapGlobal.Required;
    public DS_EventMapGlobalPersistent GlobalPersistent => _eventMapGlobalPersistent.Required;

    protected override IEventMapProvider Service => this;

    List<PersistentEventMapInfo> Schedule { get => GlobalPersistent.EvaluatedEvents; set => GlobalPersistent.EvaluatedEvents = value; }
    static DateTime Now => Clock.LocalTime;

    public override void OnServiceBegin()
    {
        _eventMapGlobal.GetDataSet(null);
        _eventMapGlobalPersistent.GetDataSet(null);
        DropUnknownEvents();
        ScheduleNewEventsFirst();
        PrepareEvaluatedEvents();
    }

    public override void OnServiceStop() => GlobalPersistent.SaveData(null);

    public void PrepareEvaluatedEvents()
    {
        Schedule.RemoveAll(entry => entry.EventEndTime < Now);
        // If the computer's clock was set back, no event could be played until that date.
        if (Schedule is [var first, ..] && first.EventStartTime > Now) BringForward(0, first.EventStartTime - Now);
        var pool = Global.EventRepList.Pairs;
        if (pool.Count == 0) return;
        while (Schedule.Count < Global.EventDefineCount)
        {
            var index = Chance.Cosmetic.Next(pool.Count);
            if (Schedule.Count > 0 && pool[index].KeyProvider!.Key == Schedule[^1].EventItemKey) index = (index + 1) % pool.Count;
            Append(pool[index].KeyProvider!, Global.EventCooldown);
        }
    }

    public void PayEntry()
    {
        if (Global.Unpaid is not var (entry, ticket, price)) return;
        Global.Unpaid = null;
        if (entry.EventEnterCount++ == 0) entry.EventFirstEnterTime = Now;
        if (Schedule.IndexOf(entry) is >= 0 and var index) Schedule[index] = entry;
        var record = GlobalPersistent.CompletedEvents.IndexOf(entry);
        if (record < 0) GlobalPersistent.CompletedEvents.Add(entry);
        else GlobalPersistent.CompletedEvents[record] = entry;
        GlobalPersistent.SaveData(null);
        DefaultPlayerInventory.RemoveItem(ticket, price, saveImmediately: true);
    }

    /// <summary>Removes events that do not exist in this version or have lost their name, and brings the later ones forward.</summary>
    void DropUnknownEvents()
    {
        var known = InventoryRepresentationKeeper.GlobalSingle.KnownItemKeys;
        for (var i = 0; i < Schedule.Count;)
        {
            if (Schedule[i].EventItemKey is { } key && known.ContainsKey(key)) i++;
            else
            {
                Schedule.RemoveAt(i);
                BringForward(i, TimeSpan.FromHours(Global.EventCooldown));
            }
        }
    }

    void BringForward(int start, TimeSpan shift)
    {
        for (var i = start; i < Schedule.Count; i++)
            Schedule[i] =
                Schedule[i] with { EventStartTime = Schedule[i].EventStartTime - shift, EventEndTime = Schedule[i].EventEndTime - shift };
    }

    /// <summary>Starts a new schedule with the predefined events that the player has never entered, if there are any.</summary>
    void ScheduleNewEventsFirst()
    {
        var unknown =
            Global.PredefinedEvents.FindAll(item => !GlobalPersistent.CompletedEvents.Exists(entry => entry.EventItemKey == item.Key));
        if (unknown.Count == 0) return;
        Schedule = [];
        foreach (var item in unknown)
            Append(item,
                Global.EventCooldown * (Schedule.Count > 0 ? 1 : float.Lerp(ShortestFirst, LongestFirst, Chance.Cosmetic.NextSingle())));
    }

    void Append(ItemKeyProvider item, float hours)
    {
        var start = Schedule.Count > 0 ? Schedule[^1].EventEndTime : Now;
        Schedule.Add(new() { EventItemKey = item.Key, EventStartTime = start, EventEndTime = start + TimeSpan.FromHours(hours) });
    }
}
