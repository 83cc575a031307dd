/*
 * Passes each special event on to a list of senders, so that game code needs to know only the
 * handler. A call runs through the list synchronously, and each sender decides for itself what to
 * do with the event. The level methods of the handler reach no sender.
 */
namespace Norvane;

/// <summary>A service that receives analytics events. If the flag is set, the event includes the current level.</summary>
public interface IAnalyticEventSender
{
    /// <summary>
    /// The handler does not check this before it sends. A sender that is not ready has to deal with
    /// the call itself, as GAEventSender does by dropping the event.
    /// </summary>
    bool IsReady { get; }
    void SendLevelStart();
    void SendLevelComplete();
    void SendLevelFail();
    void SendSpecialEvent(string eventName, bool sendLevel);
    void SendSpecialEvent(string eventName, string parameter1, bool sendLevel);
    void SendSpecialEvent(string eventName, string parameter1, string parameter2, bool sendLevel);
    void SendSpecialEvent(string eventName, string parameter1, string parameter2, string parameter3, bool sendLevel);
    void SendSpecialEvent(string eventName, string parameter1, string parameter2, string parameter3, string parameter4);
}

/// <summary>Sends an event to all analytics services, in order. The services report the start and end of levels themselves.</summary>
[Toolkit]
public class AnalyticEventHandler : InjectionPersistentSingleton<AnalyticEventHandler>
{
    /// <summary>
    /// The order of the list is the order of sending. If a sender throws, those after it do not get
    /// the event.
    /// </summary>
    [Authored] List<IAnalyticEventSender> _formats = [];

    public void SendLevelStart() { }
    public void SendLevelCompleted() { }
    public void SendLevelFail() { }

    public void SendSpecialEvent(string eventName, bool sendLevel) =>
        _formats.ForEach(sender => sender.SendSpecialEvent(eventName, sendLevel));

    public void SendSpecialEvent(string eventName, string parameter1, bool sendLevel) =>
        _formats.ForEach(sender => sender.SendSpecialEvent(eventName, parameter1, sendLevel));

    public void SendSpecialEvent(string eventName, string parameter1, string parameter2, bool sendLevel) =>
        _formats.ForEach(sender => sender.SendSpecialEvent(eventName, parameter1, parameter2, sendLevel));

    public void SendSpecialEvent(string eventName, string parameter1, string parameter2, string parameter3, bool sendLevel) =>
        _formats.ForEach(sender => sender.SendSpecialEvent(eventName, parameter1, parameter2, parameter3, sendLevel));

    /// <summary>
    /// The type of the last argument selects the overload: a fifth string is one more parameter,
    /// while a bool is the level flag. With five strings the level cannot be requested.
    /// </summary>
    public void SendSpecialEvent(string eventName, string parameter1, string parameter2, string parameter3, string parameter4) =>
        _formats.ForEach(sender => sender.SendSpecialEvent(eventName, parameter1, parameter2, parameter3, parameter4));
}
