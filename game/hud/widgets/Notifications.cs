namespace Blastrix;

/// <summary>Opens its panel when the player finds an ore for the first time.</summary>
public class ACM_NewMineToggleControl : ActorBehaviour
{
    [Authored] EventField<ItemKeyProvider> _event = new();

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _event.Register(Actor, Show);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _event.Unregister(Actor, Show);
    }

    void Show(EventArgs args, ItemKeyProvider item)
    {
        Actor.GetDataSet<IVar<ItemKeyProvider>>().Value = item;
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
    }
}

/// <summary>Opens its panel with the text passed by an event.</summary>
public class ACM_TextNotification : ActorBehaviour
{
    [Authored] EventField<string> _textNotificationEvent = new();
    [Authored] Label[] _texts = [];

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _textNotificationEvent.Register(Actor, Show);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _textNotificationEvent.Unregister(Actor, Show);
    }

    void Show(EventArgs args, string text)
    {
        // Close the notice before changing its text, so that it appears again and stays for its full time.
        if (_texts.Any(label => label.Text != text)) ToggleableRequestProvider.CloseToggleable(Actor.ActorID, immediate: true);
        foreach (var label in _texts) label.Text = text;
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
    }
}
