/*
 * Turns one spin into records and plays them back. SpinRoutine lists for each column the current
 * prizes and then SpinCount frames, starts one routine per column, waits for them all and settles
 * the result. Each column routine advances its movement along the curve, and MoveTo spawns or
 * hides displays as records enter or leave the window. Progress is shared through DS_Spin, whose
 * SpinData stays set while a spin runs; OnExit takes this as the sign of an unfinished one.
 */
namespace Norvane;

/// <summary>
/// Spins the reels once. All frames of the spin are decided at its start and stacked above the window; then each reel scrolls down until
/// the last frame is in the window. Only cells near the window have a display.
/// </summary>
public class State_SpinControl : MonoStateComponent
{
    /// <summary>
    /// Factors for a reel's duration: a movement of 4 seconds gives reels between 2.8 and 5.2.
    /// </summary>
    const float FastestReel = 0.7f, SlowestReel = 1.3f;

    [Authored, Resolved] DSGetter<DS_SpinPanel> _spinPanel = new();
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored, Resolved] DSGetter<DS_GridXYSystem> _grid = new();
    [Authored, Resolved] DSGetter<IGOPool> _goPool = DSGetter<IGOPool>.SingleGlobal();
    [Authored] DSVarGetter<int> _itemFrequency = DSVarGetter<int>.Optional();
    [Authored] EventField<GenerateSpinFrameArgs> _generateSpinFrame = new();

    DS_Spin Spin => _spin.Required;
    AnimationCurve MovementCurve => Spin.SpinMovementCurve;
    float MovementDuration => Spin.SpinMovementDuration;
    int SpinCount => Spin.SpinCount;
    int Width => _grid.Required.Width;
    int Height => _grid.Required.Height;
    Vector2 CellSize => _grid.Required.CellSize;
    Dictionary<Vector2Int, Vector2> Places => _spinPanel.Required.SpawnAnchoredPositions;
    Dictionary<int, List<FrameGridInfo>>? SpinSpawnData { get => Spin.SpinData; set => Spin.SpinData = value; }

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRequested();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // First, so that no reel spawns a display for records that are about to be hidden.
        StopAllRoutines();
        if (SpinSpawnData is not { } unfinished) return;
        // The machine was closed during the spin. Its displays are pooled, so the next spin may already need them.
        SpinSpawnData = null;
        if (Actor.IsBeingDestroyed) return;
        foreach (var records in unfinished.Values) records.ForEach(Hide);
    }

    public void StartRequested() => StartRoutine(SpinRoutine());

    IEnumerator SpinRoutine()
    {
        var columns = SpinSpawnData = [];
        AddOccupants(columns);
        var frame = GenerateSpinFrameArgs.NewFrame(Width, Height);
        for (var i = 0; i < SpinCount; i++)
        {
            // One array serves all frames, as AddFrame copies its prizes into records before the
            // next filling. Only the last frame sets fillBottom.
            FillFrame(frame, i == SpinCount - 1, i);
            AddFrame(columns, frame, i);
        }
        Spin.RaiseSpinDataFilled();

        // The height of all new frames: cells of 100, 3 rows and 10 frames make 3000.
        var total = CellSize.Y * Height * SpinCount;
        // One cell beyond the outer rows, so that prizes can slide in and out. With cells of 100
        // and rows at 0, 100 and 200, the bounds are -100 and 300.
        var (initialMin, initialMax) = (Places[new(0, 0)].Y - CellSize.Y, Places[new(0, Height - 1)].Y + CellSize.Y);
        Spin.SpinColumnMovements = [];
        List<Routine> reels = [];
        var (end, longest, place) = (Clock.Now + MovementDuration, 0f, 0);
        foreach (var records in columns.Values)
        {
            Spin.SpinColumnMovements.Add(place, default);
            var duration = MovementDuration * Chance.Range(FastestReel, SlowestReel);
            longest = Math.Max(longest, duration);
            end = Math.Max(end, Clock.RealNow + duration);
            reels.Add(
                StartRoutine(SpinColumnRoutine(records, initialMin, initialMax, total, new(duration) { isUnscaled = true }, 1, place++)));
        }

        // Set before IsSpinning, whose listeners read it: State_SpinSound takes its duration. It
        // runs as long as the slowest reel.
        var timer = Spin.SpinTimer = new(longest) { isUnscaled = true };
        Spin.CurrentSpinMovement = MovementCurve.Evaluate(0) * total;
        Spin.IsSpinning = true;
        // The last reel takes its final step one frame after its time is up.
        while (Clock.RealNow < end || reels.Exists(static reel => !reel.IsEnded))
        {
            if (timer.IsRunning)
            {
                Spin.CurrentSpinMovement = MovementCurve.Evaluate(timer.Percentage) * total;
                timer.Tick();
            }
            yield return Wait.Frame;
        }

        // Done before IsSpinning turns false, so that listeners find the prizes in the slots.
        Settle(columns);
        Spin.IsSpinning = false;
        // Must be cleared before finishing; otherwise OnExit would take the spin for an unfinished
        // one and hide the prizes just settled.
        SpinSpawnData = null;
        FinishIfNot();
    }

    /// <summary>Adds the current prizes. They stay in place until the new ones have slid over them.</summary>
    void AddOccupants(Dictionary<int, List<FrameGridInfo>> columns)
    {
        for (var x = 0; x < Width; x++)
        {
            List<FrameGridInfo> records = columns[x] = new(Height * (SpinCount + 1));
            for (var y = 0; y < Height; y++)
            {
                if (_grid.Required.GetGridObject(x, y)!.GridSlot?.OccupiedActor is not { } occupant)
                {
                    // An empty slot gets a record as well, so that each frame takes Height entries
                    // and Settle can count back from the end.
                    records.Add(new() { X = x, Y = y, InitialPosition = Places[new(x, y)] });
                    continue;
                }
                var rect = (RectTransform)occupant.transform;
                var data = occupant.GetDataSet<DS_SpinItemDisplay>();
                // ItemGiverKeyProvider stays unset. MoveTo takes this as the mark of an old prize,
                // which it hides in time but does not move.
                records.Add(new()
                {
                    X = x,
                    Y = y,
                    InitialPosition = rect.AnchoredPosition,
                    RectTransform = rect,
                    DisplayActor = occupant,
                    GivenInventory = data.GivenInventory,
                    GivenItem = data.GivenItemCountPack,
                    CollectActorBlueprint = data.CollectActor,
                });
            }
        }
    }

    public void FillFrame(ItemKeyProvider?[][] frame, bool fillBottom, int frameSpinIndex) => _generateSpinFrame.Raise(Actor, new()
    {
        FillBottom = fillBottom,
        FilledFrame = frame,
        SpinItemFrequencyMap = Spin.GetFrequencies(_itemFrequency),
        FillFrameCompletely = Spin.AlwaysFillFrame,
        FrameSpinIndex = frameSpinIndex,
        Width = Width,
        Height = Height,
    });

    void AddFrame(Dictionary<int, List<FrameGridInfo>> columns, ItemKeyProvider?[][] frame, int index)
    {
        for (var x = 0; x < Width; x++)
            for (var y = 0; y < Height; y++)
            {
                // Frames stack upwards from the top row. With cells of 100, 3 rows and the top one
                // at 200, frame 0 starts at 300 and frame 1 at 600. The last of 10 frames starts
                // at 3000, so a movement of 3000 brings it exactly to row 0.
                var record = new FrameGridInfo
                {
                    X = x,
                    Y = y,
                    ItemGiverKeyProvider = frame[x][y],
                    InitialPosition = Places[new(x, Height - 1)] + new Vector2(0, CellSize.Y * (Height * index + y + 1)),
                };
                if (record.ItemGiverKeyProvider is { } giver)
                {
                    var given = giver.GetDataSet<IGivenItem>();
                    record.GivenItem = given.GetGivenItem(Spin.SpinItemCountMultiplier);
                    record.GivenInventory = given.GivenInventory;
                    record.CollectActorBlueprint = giver.GetDataSet<DS_SpinItem>().CollectActor;
                }
                columns[x].Add(record);
            }
    }

    IEnumerator SpinColumnRoutine(List<FrameGridInfo> column, float initialMin, float initialMax, float frameTotalMovements, Timer timer,
        float yMultiplier, int columnIndex)
    {
        // The bounds are compared with starting heights, so the window travels up instead of the
        // records travelling down. After a movement of 250, bounds of -100 and 300 become 150 and
        // 550 for the next step.
        var (min, max, last) = (initialMin, initialMax, 0f);
        while (timer.IsRunning)
        {
            var movement = MovementCurve.Evaluate(timer.Percentage) * frameTotalMovements;
            Spin.SpinColumnMovements![columnIndex] = (movement, movement - last);
            last = movement;
            MoveTo(column, movement, min, max, yMultiplier);
            (min, max) = (initialMin + movement, initialMax + movement);
            timer.Tick();
            yield return Wait.Frame;
        }
        // However long the last frame took, the reel stops exactly in its slots.
        MoveTo(column, frameTotalMovements, initialMin + frameTotalMovements, initialMax + frameTotalMovements, yMultiplier);
        Spin.SpinColumnMovements![columnIndex] = (frameTotalMovements, frameTotalMovements - last);
        Spin.RaiseColumnSpinningEnded();
    }

    void MoveTo(List<FrameGridInfo> column, float movement, float min, float max, float yMultiplier)
    {
        foreach (var record in column)
        {
            var start = record.InitialPosition;
            // The edges count as outside. When the reel stops after 3000, the window reaches from
            // 2900 to 3300 and holds just the starts at 3000, 3100 and 3200, which are the last
            // frame.
            if (start.Y <= min || start.Y >= max) Hide(record);
            else if (record.ItemGiverKeyProvider is not null)
            {
                // Created only when the record comes into view. Hide clears actor and rect
                // together, so the rect is there whenever the actor is.
                record.DisplayActor ??= GetDisplayForItem(record, out record.RectTransform);
                record.RectTransform!.AnchoredPosition = new(start.X, (start.Y - movement) * yMultiplier);
            }
        }
    }

    static void Hide(FrameGridInfo record)
    {
        if (record.DisplayActor.IsAlive()) record.DisplayActor.StopIfNot();
        (record.DisplayActor, record.RectTransform) = (null, null);
    }

    public IActor GetDisplayForItem(FrameGridInfo record, out RectTransform rectTransform)
    {
        var panel = _spinPanel.Required;
        var display = NorvaneSpinUtility.SpawnSpinDisplay(Actor, panel.DisplayBlueprint, panel.SpawnContainer, _goPool.Required,
            record.GivenItem, record.GivenInventory, record.ItemGiverKeyProvider, record.CollectActorBlueprint);
        rectTransform = (RectTransform)display.transform;
        if (panel.SetGridSizeToSpinDisplay) rectTransform.Size = CellSize;
        display.BeginIfNot();
        return display;
    }

    /// <summary>Puts the last frame into the slots.</summary>
    void Settle(Dictionary<int, List<FrameGridInfo>> columns)
    {
        foreach (var (x, records) in columns)
        {
            // The last Height records are the result: of 33 records with 3 rows, 30 to 32 go to
            // rows 0 to 2, and the rest are hidden.
            var first = records.Count - Height;
            for (var i = 0; i < first; i++) Hide(records[i]);
            for (var y = 0; y < Height; y++)
            {
                var cell = _grid.Required.GetGridObject(x, y)!;
                var display = records[first + y].DisplayActor;
                // Null is stored too, and empties the slot of its former prize.
                cell.GridSlot!.OccupiedActor = display;
                if (display is null) continue;
                cell.GridSlot.OccupierSettled = true;
                display.UserActor = cell.Actor;
            }
        }
    }
}
