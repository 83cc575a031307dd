/*
 * Turns button clicks into analytics events along two separate paths. State_ButtonAnalytic takes a
 * plain name or a click event, brings both to the same pair of names, and sends a design event and
 * a general analytics event with the rounded attempt count. HandleUIButtonEvents works for the
 * whole application and sends only a design event, which names the current level.
 */
namespace Blastrix;

/// <summary>Gives the clicks of a single button a name for the analytics.</summary>
public class State_AnalyticEventButton : EnButtonStringEventState;

/// <summary>Reports the clicks on named buttons.</summary>
public class State_ButtonAnalytic : HandleAnalyticEventsBaseState
{
    const string Prefix = "Button_", Clicked = "UIClickEvent";

    [Authored] EventField<string> _analyticButtonEvent = new();
    [Authored] EventField<UIButtonClickEvent> _analyticButtonEvent2 = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_analyticButtonEvent, OnAnalyticButtonClicked);
        RegisterToEventField(_analyticButtonEvent2, OnAnalyticButtonClicked);
    }

    void OnAnalyticButtonClicked(EventArgs args, string buttonName)
    {
        // Names on this event may carry the prefix, and it is removed for both reports:
        // "Button_Play" is sent as "Play".
        var shortName = buttonName.Replace(Prefix, "");
        Report(shortName, shortName);
    }

    /// <summary>
    /// Here the design event gets the prefix and the general event does not: "Play" becomes
    /// "Button_Play" and "Play".
    /// </summary>
    void OnAnalyticButtonClicked(EventArgs args, UIButtonClickEvent click) => Report(Prefix + click.ButtonName, click.ButtonName);

    void Report(string designName, string eventName)
    {
        Send(Clicked, designName, GetAttemptCountText());
        GlobalServices.GetService<IAnalytics>().Write(Clicked, ("ButtonName", eventName), ("AttemptCount", GetAttemptCountText()));
    }
}

/// <summary>Reports clicks on buttons together with the current run.</summary>
public class HandleUIButtonEvents : AmbrelApplicationBehaviour
{
    [Authored] EventField<UIButtonClickEvent> _eventSignal = new();
    [Authored] DSGetter<IProgressionDataSet> _progression = DSGetter<IProgressionDataSet>.SingleGlobal();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        // Resolved before the handler is registered, because each click reads the progression.
        _progression.GetDataSet(null);
        _eventSignal.Register(null, OnClicked);
    }

    void OnClicked(EventArgs args, UIButtonClickEvent click)
    {
        // Clicks made while the device is offline are dropped, not kept for later. The level is
        // sent as the index plus one, so index 0 is level 1.
        if (Device.IsReachable)
            GlobalServices.GetService<IDesignAnalytics>().SendDesign(click.GetEventName(_progression.Required.CurrentLevelIndex + 1));
    }
}
