namespace Norvane;

/// <summary>Lasts until an event says that the scene's own business is done.</summary>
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
