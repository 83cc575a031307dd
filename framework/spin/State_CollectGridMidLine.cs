namespace Norvane;

/// <summary>Wins the prizes in the middle row: they pop, and are collected a moment later.</summary>
public class State_CollectGridMidLine : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_GridXYSystem> _gridXY = new();
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    /// <summary>Raised on each prize first. It gives the player its items.</summary>
    [Authored] EventField _spinItemPopStartEvent = new();
    /// <summary>Raised on each prize after <see cref="_popDelay"/>.</summary>
    [Authored] EventField _collectEvent = new();
    /// <summary>In seconds: between the two events, and after them.</summary>
    [Authored] float _popDelay, _popingEndDelay;

    protected override void OnEnter()
    {
        base.OnEnter();
        OnPopRequested();
    }

    public void OnPopRequested() => StartRoutine(PopRequestRoutine());

    IEnumerator PopRequestRoutine()
    {
        var entry = Entry;
        var grid = _gridXY.Required;
        _spin.Required.IsCollecting = true;
        List<IActor> collected = [];
        for (var x = 0; x < grid.Width; x++)
        {
            if (grid.GetGridObject(x, grid.Height / 2) is not { Actor: not null, GridSlot.OccupiedActor: { } display }) continue;
            collected.Add(display);
            _spinItemPopStartEvent.Raise(display);
        }

        yield return Wait.Seconds(_popDelay);
        // The machine may have been closed in the meantime. The prizes are already the player's.
        if (entry != Entry) yield break;
        foreach (var display in collected) _collectEvent.Raise(display);
        DefaultPlayerInventory.SaveData();

        yield return Wait.Seconds(_popingEndDelay);
        if (entry != Entry) yield break;
        _spin.Required.IsCollecting = false;
        FinishIfNot();
    }
}
