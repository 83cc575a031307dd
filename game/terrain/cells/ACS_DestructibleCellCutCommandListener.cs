namespace Blastrix;

/// <summary>Receives stored commands when they are replayed.</summary>
public interface IGameCommandListener<T>
{
    /// <summary>Identifies the listener in saves and while it does not exist.</summary>
    int CommandListenerID { get; set; }
    void ApplyCommand(T command);
    void CommandEnded();
}

/// <summary>
/// Reports a cell's new cuts to its tile, which saves them and applies them again when the cell is created again. Cuts that others cover
/// are removed, so that a spot with a hundred blasts does not cost more than one with two.
/// </summary>
public class ACS_DestructibleCellCutCommandListener
    : ActorMonoService<IGameCommandListener<CutCommandArgs>>, IGameCommandListener<CutCommandArgs>
{
    /// <summary>A cut is removed if less than this share of its circle is uncovered.</summary>
    const float WorthKeeping = 0.2f;

    [Authored] DSGetter<DS_Destructible> _destructible = new();
    [Authored] DSGetter<DS_CommandTile> _commandTile = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);

    readonly List<CutCommandArgs> _cuts = [];
    ICutCommandHandler? _handler;

    public int CommandListenerID { get; set; }
    /// <summary>The command store of the cell's tile; null if it has no tile.</summary>
    public DS_CommandTile? CommandTileDataset { get; private set; }
    protected override IGameCommandListener<CutCommandArgs> Service => this;

    public override void OnServiceBegin()
    {
        CommandTileDataset = _commandTile.TryGetDataSet(Actor, out var store) ? store : null;
        _handler ??= Actor.GetDataSet<ICutCommandHandler>();
        var cell = _destructible.GetDataSet(Actor)!;
        OnIsActiveChanged(Actor, cell.IsActive);
        cell.onIsActiveChanged += OnIsActiveChanged;
        _handler.onCutCommandCreated += OnCutCommandCreated;
    }

    public override void OnServiceStop()
    {
        _destructible.Required.onIsActiveChanged -= OnIsActiveChanged;
        _handler!.onCutCommandCreated -= OnCutCommandCreated;
        StopAllRoutines();
    }

    public void ApplyCommand(CutCommandArgs command) => _handler!.HandleCutCommand(command, false);
    public void CommandEnded() { }

    // An inactive cell is whole again, so old cuts must not count as covering new ones.
    void OnIsActiveChanged(IActor actor, bool isActive)
    {
        if (!isActive) _cuts.Clear();
    }

    void OnCutCommandCreated(CutCommandArgs cut)
    {
        for (var i = 0; i < _cuts.Count; i++)
        {
            if (_cuts[i].CutShapeIndex != cut.CutShapeIndex) continue;
            switch (Compare(_cuts[i], cut))
            {
                case Coverage.OldCoversNew:
                    return;
                case Coverage.NewCoversOld:
                    CommandTileDataset?.RemoveCommand(_cuts[i], this);
                    _cuts.RemoveAt(i--);
                    break;
            }
        }
        _cuts.Add(cut);
        if (CommandTileDataset is { CommandsBlocked: false } store) store.AddCommand(cut, this);
    }

    enum Coverage { Neither, OldCoversNew, NewCoversOld }

    /// <summary>Treats both cuts as circles, and returns whether the larger one covers most of the smaller one.</summary>
    static Coverage Compare(in CutCommandArgs old, in CutCommandArgs cut)
    {
        var (oldRadius, newRadius) = (old.CutSize.X / 2, cut.CutSize.X / 2);
        var smaller = GetArea(MathF.Min(oldRadius, newRadius));
        var shared = AreaOfIntersection(old.Position, oldRadius, cut.Position, newRadius);
        if (smaller - shared >= WorthKeeping * smaller) return Coverage.Neither;
        return oldRadius < newRadius ? Coverage.NewCoversOld : Coverage.OldCoversNew;
    }

    public static float AreaOfIntersection(Vector2 oldCenter, float oldRadius, Vector2 newCenter, float newRadius)
    {
        var distance = Vector2.Distance(oldCenter, newCenter);
        if (distance > oldRadius + newRadius) return 0;
        if (distance <= MathF.Abs(oldRadius - newRadius)) return GetArea(MathF.Min(oldRadius, newRadius));
        return Segment(oldRadius, newRadius, distance) + Segment(newRadius, oldRadius, distance);
    }

    public static float AreaOfIntersection(Vector2 oldCenter, float oldRadius, Vector2 newCenter, float newRadius, out bool oldContainsNew,
        out bool newContainsOld, out bool areApart)
    {
        var distance = Vector2.Distance(oldCenter, newCenter);
        areApart = distance > oldRadius + newRadius;
        var isInside = !areApart && distance <= MathF.Abs(oldRadius - newRadius);
        (oldContainsNew, newContainsOld) = (isInside && oldRadius >= newRadius, isInside && oldRadius < newRadius);
        return AreaOfIntersection(oldCenter, oldRadius, newCenter, newRadius);
    }

    /// <summary>
    /// Returns the common area, the uncovered area of the smaller circle, and: 0 if they are apart, 1 if the old one contains the new one,
    /// 2 for the reverse, 3 or 5 if little of the smaller one is uncovered (the old or the new one), otherwise 4 or 6.
    /// </summary>
    public static (float Area, float Remaining, int Code) CheckIntersectionResult(Vector2 oldCenter, float oldRadius, Vector2 newCenter,
        float newRadius)
    {
        var area = AreaOfIntersection(oldCenter, oldRadius, newCenter, newRadius, out var oldContainsNew, out var newContainsOld,
            out var areApart);
        if (areApart || oldContainsNew || newContainsOld) return (area, 0, areApart ? 0 : oldContainsNew ? 1 : 2);
        var remaining = GetArea(MathF.Min(oldRadius, newRadius)) - area;
        return (area, remaining, (oldRadius < newRadius ? 3 : 5) + (remaining < WorthKeeping ? 0 : 1));
    }

    public static bool CirclePointOverlapCheck(Vector2 center, float radius, Vector2 point) => Vector2.Distance(center, point) < radius;

    public static bool RectCircleOverlap(Bounds bounds, Vector2 center, float radius, out Vector3 closestPoint)
    {
        closestPoint = Vector2.Clamp(center, bounds.Min.XY(), bounds.Max.XY()).XYZ();
        return Vector2.DistanceSquared(center, closestPoint.XY()) < radius * radius;
    }

    public void LogCommandsArray() => Log.Info("Kept cuts: " + _cuts.Count, this);

    public static float GetArea(float radius) => MathF.PI * radius * radius;

    /// <summary>Returns the area of the first circle's segment beyond the line through the two intersection points.</summary>
    static float Segment(float radius, float other, float distance)
    {
        var angle = MathF.Acos(Math.Clamp((radius * radius + distance * distance - other * other) / (2 * radius * distance), -1, 1));
        return radius * radius * (angle - MathF.Sin(2 * angle) / 2);
    }
}
