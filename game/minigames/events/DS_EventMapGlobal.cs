namespace Blastrix;

/// <summary>One event in the schedule. The names of the fields are part of the save format.</summary>
public struct PersistentEventMapInfo : IEquatable<PersistentEventMapInfo>
{
    public string EventItemKey;
    public DateTime EventEndTime;
    public DateTime EventStartTime;
    /// <summary>The default date until the player first enters the event.</summary>
    public DateTime EventFirstEnterTime;
    public int EventEnterCount;

    /// <summary>The event and its start identify an entry. The rest may have changed since it was copied.</summary>
    public readonly bool Equals(PersistentEventMapInfo other) => EventItemKey == other.EventItemKey
        && EventStartTime == other.EventStartTime;
    public override readonly bool Equals(object? obj) => obj is PersistentEventMapInfo other && Equals(other);
    public override readonly int GetHashCode() => EventStartTime.GetHashCode();
}

/// <summary>Which events there are, and the one that is being played.</summary>
public class DS_EventMapGlobal : DataSet<DS_EventMapGlobal>
{
    /// <summary>The events from which the schedule is drawn. Sub-lists are ignored.</summary>
    public ItemRepresentationList EventRepList;
    /// <summary>The length of one event, in hours.</summary>
    public float EventCooldown;
    /// <summary>These come first, in this order, until each of them has been entered once.</summary>
    public List<ItemKeyProvider> PredefinedEvents = [];
    /// <summary>The number of scheduled events.</summary>
    public int EventDefineCount = 20;
    public ItemKeyProvider? ActiveEventMapItem;
    /// <summary>The entry in the schedule that the player has chosen, and its price, until the event starts.</summary>
    public (PersistentEventMapInfo Event, ItemKeyProvider Ticket, int Price)? Unpaid { get; set; }

    /// <summary>Whether the result of the active event has been decided.</summary>
    public bool IsDecided { get; set; }
    /// <summary>How close the player was, for the panel of a lost event; null if the player left.</summary>
    public string? LoseText { get; set; }

    /// <summary>Returns true for the first caller, whose result counts.</summary>
    public bool TryDecide()
    {
        if (IsDecided) return false;
        return IsDecided = true;
    }
}

public class DS_EventMapGlobalPersistent : DataSet<DS_EventMapGlobalPersistent>
{
    /// <summary>All events that have been entered.</summary>
    public List<PersistentEventMapInfo> CompletedEvents = [];
    /// <summary>The schedule. Each event starts when the previous one ends.</summary>
    public List<PersistentEventMapInfo> EvaluatedEvents = [];
}

public class MNF_EventMapGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_EventMapGlobal> _eventMapGlobal = new();
    [Authored] DSInstaller<DS_EventMapGlobalPersistent> _eventMapGlobalPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _eventMapGlobal.InstallField(actor);
        _eventMapGlobalPersistent.InstallField(actor);
    }
}
