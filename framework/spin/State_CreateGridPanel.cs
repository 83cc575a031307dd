/*
 * Gives each grid cell a slot actor and links the two. On entry it builds the slots for the grid
 * as it stands. A resize event sets the container's height and resizes the grid; the grid's change
 * event then stops the slots that fell out, creates missing ones in place and starts a routine
 * that slides the survivors and their prizes to the new layout. ConfigureData must run before
 * positions are read, and a new layout cancels the slide before it.
 */
namespace Norvane;

/// <summary>Puts a slot into each cell of a spin machine, and rearranges them when its grid changes.</summary>
public class State_CreateGridPanel : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_SpinPanel> _spinPanel = new();
    [Authored, Resolved] DSGetter<DS_GridXYSystem> _gridXY = new();
    [Authored, Resolved] DSGetter<IGOPool> _goPool = DSGetter<IGOPool>.SingleGlobal();
    [Authored] EventField<Vector2Int> _resizeRequested = new();
    /// <summary>
    /// In seconds. It must be above 0, as the slide's loop does not run at all for 0.
    /// </summary>
    [Authored] float _moveAndResizeDurationOnGridChange = 0.5f;
    Routine? _moveObjectsRoutine;

    SceneObject GridBlueprint => _spinPanel.Required.GridBlueprint;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_resizeRequested, ResizeRequested);
        SetGridSlots();
        var grid = _gridXY.Required;
        grid.onGridChanged += OnGridChanged;
        UntilExit(() => grid.onGridChanged -= OnGridChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // A slide left running would go on moving slots after the state is gone.
        StopRoutine(_moveObjectsRoutine);
        _moveObjectsRoutine = null;
    }

    public void OnGridChanged(GridXY<GridObject> old, GridXY<GridObject> resized)
    {
        // Comes first and works from the old grid, since the resized one no longer reaches the
        // dropped cells.
        ReleaseDroppedSlots(old, resized);
        SetGridSlots();
    }

    /// <summary>Does nothing if the panel has no measures for these dimensions.</summary>
    public void ResizeRequested(EventArgs eventArgs, Vector2Int dimensions)
    {
        var panel = _spinPanel.Required;
        foreach (var layout in panel.GridDimensions)
        {
            if (layout.Dimensions != dimensions) continue;
            // Only the height depends on the layout; the width is kept.
            panel.SpawnContainer.Size = panel.SpawnContainer.Size with { Y = layout.ContainerHeight };
            _gridXY.Required.ResizeGrid(dimensions.X, dimensions.Y, layout.CellSize);
            return;
        }
    }

    public void SetGridSlots()
    {
        var (panel, grid) = (_spinPanel.Required, _gridXY.Required.Grid);
        panel.ConfigureData(grid);
        Dictionary<RectTransform, Vector2> moved = [], resized = [];
        Dictionary<RectTransform, Vector2Int> occupied = [];
        for (var x = 0; x < grid.Width; x++)
            for (var y = 0; y < grid.Height; y++)
            {
                var cell = grid.GetGridObject(x, y)!;
                if (!cell.Actor.IsAlive())
                {
                    CreateSlot(cell, panel.GetAnchoredPositionOfGrid(x, y), grid.CellSize);
                    continue;
                }
                var slot = (RectTransform)cell.Actor.transform;
                moved[slot] = panel.GetAnchoredPositionOfGrid(x, y);
                resized[slot] = grid.CellSize;
                // A prize hangs under the container beside its slot, not inside it, so it has to
                // be moved by itself.
                if (cell.GridSlot!.OccupiedActor is { } occupant) occupied[(RectTransform)occupant.transform] = new(x, y);
            }
        StopRoutine(_moveObjectsRoutine);
        _moveObjectsRoutine = moved.Count == 0 ? null : StartRoutine(MoveAndResizeObjects(moved, resized, occupied));
    }

    void CreateSlot(GridObject cell, Vector2 centre, Vector2 size)
    {
        var instance = _goPool.Required.Retrieve(GridBlueprint)!;
        var rect = (RectTransform)instance.transform;
        rect.SetParent(_spinPanel.Required.SpawnContainer);
        (rect.LocalPosition, rect.LocalRotation, rect.LocalScale) = (default, Quaternion.Identity, Vector3.One);
        (rect.Size, rect.AnchoredPosition) = (size, centre);

        var slot = instance.GetComponent<IActor>()!;
        cell.Actor = slot;
        slot.UserActor = Actor;
        slot.InitializeIfNot();
        cell.GridSlot = slot.GetDataSet<DS_GridSlot>();
        cell.GridSlot.GridObject = cell;
        // Begun only when cell and slot refer to each other, so that the slot's states can find
        // their cell.
        slot.BeginIfNot();
    }

    static void ReleaseDroppedSlots(GridXY<GridObject> old, GridXY<GridObject> resized)
    {
        for (var x = 0; x < old.Width; x++)
            for (var y = 0; y < old.Height; y++)
            {
                var cell = old.GetGridObject(x, y)!;
                // A cell that points to the new grid was carried over and keeps its slot.
                if (cell.Grid == resized || cell.GridSlot is not { Actor: { } slot } data) continue;
                data.OccupiedActor?.StopIfNot();
                data.OccupiedActor = null;
                slot.StopIfNot();
                cell.GridSlot = null;
            }
    }

    IEnumerator MoveAndResizeObjects(Dictionary<RectTransform, Vector2> moved, Dictionary<RectTransform, Vector2> resized,
        Dictionary<RectTransform, Vector2Int> occupied)
    {
        var positions = _spinPanel.Required.SpawnAnchoredPositions;
        // Fixed starting points make the slide linear, and let it start from wherever a cancelled
        // one stopped. Going from 0 to 80 in 0.5 seconds, a rect is at 20 after 0.125.
        var movesFrom = moved.Keys.ToDictionary(rect => rect, rect => rect.AnchoredPosition);
        var sizesFrom = resized.Keys.ToDictionary(rect => rect, rect => rect.Size);
        var occupantsFrom = occupied.Keys.ToDictionary(rect => rect, rect => rect.AnchoredPosition);
        for (var time = 0f; time < _moveAndResizeDurationOnGridChange;)
        {
            time += Clock.PanelDelta;
            // Clamped so that the last step lands on the target: 0.52 of 0.5 seconds counts as 1,
            // not 1.04.
            var share = Math.Clamp(time / _moveAndResizeDurationOnGridChange, 0, 1);
            foreach (var (rect, target) in moved) rect.AnchoredPosition = Vector2.Lerp(movesFrom[rect], target, share);
            foreach (var (rect, target) in resized) rect.Size = Vector2.Lerp(sizesFrom[rect], target, share);
            foreach (var (rect, cell) in occupied) rect.AnchoredPosition = Vector2.Lerp(occupantsFrom[rect], positions[cell], share);
            yield return Wait.Frame;
        }
    }
}
