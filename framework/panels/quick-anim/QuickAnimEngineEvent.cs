namespace Norvane;

/// <summary>Calls methods that are set in content when a quick animation raises a named event.</summary>
[Toolkit]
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
