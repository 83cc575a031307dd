namespace Norvane;

/// <summary>Base class for raising an event on the actor for each click on a button, while the actor runs.</summary>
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

/// <summary>With an argument that is set in content.</summary>
[Toolkit]
public class TarvosButtonEventArg1Sender<T> : ButtonEventSender
{
    [Authored] T _arg1 = default!;
    [Authored] EventField<T> _eventToSend = new();

    protected override void OnClicked() => _eventToSend.Raise(Actor, _arg1);
}

[Toolkit]
public class TarvosButtonEventArg1Arg2Sender<T1, T2> : ButtonEventSender
{
    [Authored] T1 _arg1 = default!;
    [Authored] T2 _arg2 = default!;
    [Authored] EventField<T1, T2> _eventToSend = new();

    protected override void OnClicked() => _eventToSend.Raise(Actor, _arg1, _arg2);
}
