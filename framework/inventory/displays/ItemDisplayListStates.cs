namespace Norvane;

/// <summary>Begins all displays of a panel and finishes at once.</summary>
[Toolkit]
public class State_En_BeginItemDisplays : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    [Authored] bool _stopOnExit = true;

    protected override void OnEnter()
    {
        foreach (var display in _itemDisplays.Required.DisplayOrder.ToArray()) display.BeginIfNot();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        if (!_stopOnExit) return;
        foreach (var display in _itemDisplays.Required.DisplayOrder.ToArray()) display.StopIfNot();
    }
}

/// <summary>Stops all displays of a panel and finishes at once.</summary>
[Toolkit]
public class State_En_StopItemDisplays : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _itemDisplays = new();
    /// <summary>If true, also removes them from the panel's list.</summary>
    [Authored] bool _clear = true;

    protected override void OnEnter()
    {
        var displays = _itemDisplays.Required;
        foreach (var display in displays.DisplayOrder.ToArray()) display.StopIfNot();
        if (_clear) displays.Clear(alsoStopActors: false, alsoDestroyActors: false);
        FinishIfNot();
    }
}
