namespace Norvane;

/// <summary>Finishes on an event, for scenes that decide themselves when they are done.</summary>
[Toolkit]
public class EventBasedCustomSceneMode : MonoStateComponent
{
    [Authored] EventField _finishEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_finishEvent, OnFinish);
    }

    void OnFinish(EventArgs args) => FinishIfNot();
}
