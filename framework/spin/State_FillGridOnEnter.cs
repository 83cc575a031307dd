/*
 * Fills the free slots once on entry and empties the slots on exit. The frame travels in an event,
 * whose listener must have written the prizes into it by the time Raise returns; so slots and
 * listener have to be there first, hence the listing after those two states. The exit clears
 * whatever occupies a slot, including prizes that a later spin put there.
 */
namespace Norvane;

/// <summary>Shows prizes on a spin machine before its first spin.</summary>
[ListedAfter(typeof(State_CreateGridPanel), typeof(State_GenerateSpinFrames))]
public class State_FillGridOnEnter : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored, Resolved] DSGetter<DS_SpinPanel> _spinPanel = new();
    [Authored, Resolved] DSGetter<DS_GridXYSystem> _grid = new();
    [Authored, Resolved] DSGetter<IGOPool> _goPool = DSGetter<IGOPool>.SingleGlobal();
    [Authored] DSVarGetter<int> _itemFrequency = DSVarGetter<int>.Optional();
    [Authored] EventField<GenerateSpinFrameArgs> _generateSpinFrame = new();

    /// <summary>
    /// Indexed by column, then row; null means no prize.
    /// </summary>
    public ItemKeyProvider?[][] SpinFrame { get; private set; } = [];
    int Width => _grid.Required.Width;
    int Height => _grid.Required.Height;
    DS_SpinPanel SpinPanel => _spinPanel.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        var spin = _spin.Required;
        SpinFrame = GenerateSpinFrameArgs.NewFrame(Width, Height);
        _generateSpinFrame.Raise(Actor, new()
        {
            FilledFrame = SpinFrame,
            SpinItemFrequencyMap = spin.GetFrequencies(_itemFrequency),
            FillFrameCompletely = spin.AlwaysFillFrame,
            Width = Width,
            Height = Height,
        });
        for (var x = 0; x < Width; x++)
            for (var y = 0; y < Height; y++)
                if (SpinFrame[x][y] is { } item && _grid.Required.GetGridObject(x, y)!.GridSlot is { IsOccupied: false } slot)
                    Fill(slot, item);
    }

    protected override void OnExit()
    {
        for (var x = 0; x < Width; x++)
            for (var y = 0; y < Height; y++)
                if (_grid.Required.GetGridObject(x, y)!.GridSlot is { OccupiedActor: { } occupant } slot)
                {
                    Clear(occupant);
                    slot.OccupiedActor = null;
                }
        base.OnExit();
    }

    /// <summary>
    /// Returns a display that has not begun: the caller places it first.
    /// </summary>
    public IActor GetDisplayForItem(ItemKeyProvider itemKey, out RectTransform rectTransform)
    {
        var display = NorvaneSpinUtility.SpawnSpinDisplay(Actor, SpinPanel.DisplayBlueprint, SpinPanel.SpawnContainer,
            _goPool.Required, itemKey, _spin.Required.SpinItemCountMultiplier);
        rectTransform = (RectTransform)display.transform;
        if (SpinPanel.SetGridSizeToSpinDisplay) rectTransform.Size = _grid.Required.CellSize;
        return display;
    }

    void Fill(DS_GridSlot slot, ItemKeyProvider item)
    {
        var display = GetDisplayForItem(item, out var rect);
        slot.OccupiedActor = display;
        slot.OccupierSettled = true;
        rect.AnchoredPosition = SpinPanel.SpawnAnchoredPositions[slot.GridPosition];
        // Begun after it has its slot and place, so that its states do not start at the
        // container's origin.
        display.BeginIfNot();
    }

    void Clear(IActor occupant)
    {
        if (!occupant.IsAlive()) return;
        // When the machine itself is being destroyed, the display is destroyed with it instead of
        // being stopped for reuse.
        if (Actor.IsBeingDestroyed)
        {
            Objects.Destroy(occupant.sceneObject);
            return;
        }
        occupant.StopIfNot();
        // Dropped so that a stopped display does not keep pointing to this machine.
        occupant.UserActor = null;
    }
}
