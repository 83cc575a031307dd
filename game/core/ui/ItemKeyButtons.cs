namespace Blastrix;

/// <summary>On click, sends an item key through an event: a fixed item, or the actor's own.</summary>
public class ACM_ItemKeyProviderEventButton : ActorBehaviour, ILoadableSafeItemKeyOwner
{
    [Authored] bool _isDirectKeyReference;
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] LoadableSafeItemKeyPicker _itemKeyPicker = new();
    [Authored] bool _isAsyncEvent;
    [Authored] EventField<ItemKeyProvider> _event = new() { IsOptional = true }; // unused if the event is asynchronous
    [Authored] AsyncEventField<ItemKeyProvider> _asyncEvent = new();
    [Authored] Button _button;

    protected override void OnActorBegin()
    {
        base.OnActorBegin();
        if (!_isDirectKeyReference) _itemKey.GetDataSet(Actor);
        _button.Clicked += OnClicked;
    }

    protected override void OnUnregisterOrStopAfterActorBegin()
    {
        base.OnUnregisterOrStopAfterActorBegin();
        _button.Clicked -= OnClicked;
    }

    void OnClicked()
    {
        var item = _isDirectKeyReference ? _itemKeyPicker.ItemKeyProvider! : _itemKey.Value;
        if (_isAsyncEvent) _asyncEvent.TryStartSequencedEvent(Actor, null, item);
        else _event.Raise(Actor, item);
    }
}

/// <summary>On click, starts a global sequenced event with a fixed item, unless that event is already running.</summary>
[Toolkit]
public class AsyncItemKeyEventOnButton : Component, ILoadableSafeItemKeyOwner
{
    [Authored] AsyncEventField<ItemKeyProvider> _asyncEventField = new();
    [Authored] LoadableSafeItemKeyPicker _itemKey = new();
    [Authored] Button _button;

    protected override void WhenEnabled() => _button.Clicked += OnClicked;
    protected override void WhenDisabled() => _button.Clicked -= OnClicked;

    void OnClicked() => _asyncEventField.TryStartSequencedEvent(null, null, _itemKey.ItemKeyProvider!);
}
