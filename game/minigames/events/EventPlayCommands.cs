using Engine;

namespace Blastrix;

static class EventPlayCommands
{
    /// <summary>Makes that event the current one, with a free entry.</summary>
    [PlayCommand("event")]
    static void Schedule(ItemKeyProvider item)
    {
        var schedule = GlobalServices.GetService<IEventMapProvider>().GlobalPersistent.EvaluatedEvents;
        schedule[0] = schedule[0] with { EventItemKey = item.Key, EventEnterCount = 0 };
    }
}
