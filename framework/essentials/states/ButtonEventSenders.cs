namespace Norvane;

/// <summary>Turns the clicks on a button into an event of its actor, as long as that runs.</summary>
public abstract class ButtonEventSender : ActorBehaviour
{
    [Authored] Button _button;

    protected abstract void OnClicked();

    protected override void OnActorBegin()
    {
        base.OnActorBegin();
        _button.Clicked += OnClicked;
    }

    protected override void OnUnregisterOrStopAfterActorBegin()
    {
        base.OnUnregisterOrStopAfterActorBegin();
        _button.Clicked -= OnClicked;
    }
}

public class TarvosButtonEventSender : ButtonEventSender
{
    [Authored] EventField _eventToSend = new();

    protected override void OnClicked() => _eventToSend.Raise(Actor);
}

/// <summary>The same with a value that is authored beside the button.</summary>
public class TarvosButtonEventArg1Sender<T> : ButtonEventSender
{
    [Authored] T _arg1 = default!;
    [Authored] EventField<T> _eventToSend = new();

    protected override void OnClicked() => _eventToSend.Raise(Actor, _arg1);
}

public class TarvosButtonEventArg1Arg2Sender<T1, T2> : ButtonEventSender
{
    [Authored] T1 _arg1 = default!;
    [Authored] T2 _arg2 = default!;
    [Authored] EventField<T1, T2> _eventToSend = new();

    protected override void OnClicked() => _eventToSend.Raise(Actor, _arg1, _arg2);
}
