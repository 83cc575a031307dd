namespace Norvane;

/// <summary>Turns the named events of a quick animation into calls that content wires up.</summary>
public class QuickAnimEngineEvent : Component
{
    [Authored] List<EventData> _events = [];

    public void InvokeQuickAnimEvent(string eventName) => GetEngineEvent(eventName)?.Invoke();

    public EngineEvent? GetEngineEvent(string eventName)
    {
        var found = _events.Find(entry => entry.eventName == eventName);
        if (found is null) Log.Error(eventName + " event is not found", sceneObject);
        return found?.onEvent;
    }

    public class EventData
    {
        public string eventName = "";
        public EngineEvent onEvent = new();
    }
}
