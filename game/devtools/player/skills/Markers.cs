namespace Blastrix;

/// <summary>Looks at the minimap when there is no ore nearby, and puts a marker on the richest vein a little below the unit.</summary>
class MarkVein : Skill
{
    const float Pause = 120, EagerPause = 7, TimeToLook = 1.5f, MinDistance = 6, Range = 25, VeinRadius = 2.5f;
    const int MinPieces = 4;

    float _nextTime;

    /// <summary>If true, the player looks often, even with ore nearby, and only marks what lies on its way down.</summary>
    protected virtual bool IsEager => false;

    public override bool IsDue => Hands.Uses != PlayerDevices.Keys && PlayerStatus.IsInRun && Clock.RealNow > _nextTime
        && (IsEager || Player.Mine.CellsWithOreAround(MineMemory.CellOf(PlayerStatus.Position), 2) < 3) && Hands.CanPush("OpenMap");

    static Dictionary<MiniMapContent, SceneObject>? Icons =>
        Objects.FindFirst<State_MiniMapPanelMarkers>()?.Actor?.GetDataSet<DS_MiniMapPanel>().MiniMapContentList;

    public override async Task Act()
    {
        _nextTime = Clock.RealNow + (IsEager ? EagerPause : Pause);
        if (!await Hands.Push("OpenMap", patience: 0) || !await Hands.WaitUntil(() => Hands.CanPush("CloseMap"), 3)) return;
        await Hands.Wait(TimeToLook);
        var ore = (Icons ?? []).Where(icon => IsOreAhead(icon.Key) && (!IsEager || IsSteeplyBelow(icon.Key))).ToList();
        var best = ore.OrderByDescending(icon => PiecesAround(icon.Key)).FirstOrDefault(icon => PiecesAround(icon.Key) >= MinPieces);
        if (best.Value is { } vein) await Hands.ClickAt(OnScreen.CenterOf(vein.transform));
        await Hands.Push("CloseMap");

        int PiecesAround(MiniMapContent piece) =>
            ore.Count(other => Vector2.Distance(other.Key.WorldPosition, piece.WorldPosition) < VeinRadius);
    }

    static bool IsOreAhead(MiniMapContent content) =>
        content is MiniMapContent_BuriedTerrainSpawnedItem { TerrainSpawnedItemPack: { } pack } piece && !pack.IsIDBuried(piece.Index)
        && pack.TerrainSpawnedItemPlacement.KeyPlacement.TryGetDataSet<SellAbleItemDataset>(out _)
        && DistanceTo(content) is > MinDistance and < Range && -content.WorldPosition.Y is var depth && depth > PlayerStatus.Depth
        && depth < PlayerStatus.TooWeakDepth;

    static bool IsSteeplyBelow(MiniMapContent content) =>
        MathF.Abs(content.WorldPosition.X - PlayerStatus.Position.X) < PlayerStatus.Position.Y - content.WorldPosition.Y;

    static float DistanceTo(MiniMapContent content) => Vector2.Distance(content.WorldPosition, PlayerStatus.Position);
}

/// <summary>Searches for a vein at any depth, while a script asks for a marker.</summary>
sealed class SearchForVein : MarkVein
{
    public bool IsAskedFor { get; set; }

    public override bool IsDue => IsAskedFor && base.IsDue;

    protected override bool IsEager => true;
}

/// <summary>Follows the arrow to a marker of the minimap until the marker is removed.</summary>
sealed class FollowMarker : Skill
{
    const float Patience = 45, HighestClimb = 3;
    const int MaxRuns = 2;

    readonly Dictionary<Vector2, int> _runs = [];
    (PlayerRound? Round, Vector2 Goal, float End) _attempt;

    /// <summary>If true, the player tries again in each run, instead of giving up after some.</summary>
    public bool IsAskedFor { get; set; }

    public override bool IsDue => PlayerStatus.IsInRun && Goal is { } goal && -goal.Y < PlayerStatus.TooWeakDepth
        && goal.Y < PlayerStatus.Position.Y + HighestClimb
        && (IsNew(goal) ? IsAskedFor || _runs.GetValueOrDefault(goal) < MaxRuns : Clock.RealNow < _attempt.End);

    /// <summary>The position that the arrow of a marker points to.</summary>
    public static Vector2? Goal => DS_PlayerNavigationAssistGlobal.GlobalSingle.NavigationAssists
        .Find(arrow => arrow.Source is IMiniMapMarkerNavigationService)?.Target?.Position.XY();

    public override async Task Act()
    {
        var goal = Goal!.Value;
        if (IsNew(goal)) (_attempt, _runs[goal]) = ((Round, goal, Clock.RealNow + Patience), _runs.GetValueOrDefault(goal) + 1);
        if (!await Player.Legs.HeadFor(MineMemory.CellOf(goal), () => Goal is null)) _attempt.End = 0;
    }

    bool IsNew(Vector2 goal) => _attempt.Round != Round || _attempt.Goal != goal;
}
