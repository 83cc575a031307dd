namespace Blastrix;

/// <summary>Digs to the finds that it has seen, and to the gears, bombs and runes on the minimap. Reports those that it gets.</summary>
sealed class GoForFinds : Skill
{
    /// <summary>The maximum path cost, for an ordinary find and for a unique one.</summary>
    const float Detour = 18, LongDetour = 90;
    const int MaxTries = 14, MaxTriesForUnique = 90;
    /// <summary>A find that it could not get in this many runs is behind a puzzle.</summary>
    const int MaxRuns = 3;
    const float Overshoot = 4;

    static readonly Vector2 _sight = new(7, 4.5f);
    static readonly int _groundFinds = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Resource);
    static readonly QueryFilter _uniqueFinds =
        new(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.PlayerInteractable), WithTriggers: true);

    readonly List<Find> _known = [];
    readonly List<Collider> _colliders = [];
    readonly Dictionary<Vector2Int, int> _tries = [];
    PlayerRound? _counted;
    Find? _goal;
    float _nextLook;

    public override bool IsDue => PlayerStatus.IsInRun && _known.Exists(IsWanted);

    /// <summary>Call it before each turn.</summary>
    public void Observe()
    {
        if (!PlayerStatus.IsInRun || Clock.RealNow < _nextLook) return;
        _nextLook = Clock.RealNow + 0.3f;
        if (_counted != Round) _tries.Clear();
        _counted = Round;

        foreach (var gone in _known.FindAll(find => !find.IsThere))
        {
            _known.Remove(gone);
            if (gone.WasTaken) Player.Timeline.NoteFind(gone.Name);
        }
        if (_goal?.IsThere != true) _goal = null;
        else if (_goal.IsUnique && PlayerStatus.Position.Y < _goal.Cell.Y - Overshoot)
        {
            // The next run digs down beside the shaft through which it fell past.
            Player.Mine.MarkSlip(MineMemory.CenterOf(_goal.Cell));
            _goal = null;
        }
        Physics.OverlapBox(PlayerStatus.Position, _sight * 2, 0, _groundFinds, _colliders);
        _colliders.ForEach(Notice);
        Physics.OverlapBox(PlayerStatus.Position, new(100, 100), 0, _uniqueFinds, _colliders);
        _colliders.ForEach(Notice);
    }

    public override async Task Act()
    {
        var wanted = _known.FindAll(IsWanted);
        var routes = new Routes(Player.Mine);
        var reach = wanted.Max(find => find.Reach);
        foreach (var (cell, cost) in routes.Explore().TakeWhile(way => way.Cost <= reach))
        {
            if (wanted.Find(find => find.Cell == cell && cost <= find.Reach) is not { } find) continue;
            _goal = find;
            if (!_tries.ContainsKey(cell)) Player.Memory.Tried[NameOf(cell)] = RunsFor(cell) + 1;
            _tries[cell] = _tries.GetValueOrDefault(cell) + 1;
            await Player.Legs.Follow(routes.PathTo(cell), findReach: Legs.BlastReach);
            return;
        }
        foreach (var find in wanted) _tries[find.Cell] = MaxTriesForUnique;
    }

    bool IsWanted(Find find) =>
        find.IsThere && -find.Cell.Y < PlayerStatus.TooWeakDepth && find.Cell.Y < PlayerStatus.Position.Y + 2
        && _tries.GetValueOrDefault(find.Cell) < (find.IsUnique ? MaxTriesForUnique : MaxTries) && !find.HasRefused
        && (_tries.ContainsKey(find.Cell) || RunsFor(find.Cell) < MaxRuns);

    float RunsFor(Vector2Int cell) => Player.Memory.Tried.GetValueOrDefault(NameOf(cell));
    static string NameOf(Vector2Int cell) => $"{DS_MapLoad.GlobalSingle.ActiveMap?.name} {cell.X} {cell.Y}";

    void Notice(Collider collider)
    {
        if (collider.GetComponent<IActor>() is not { IsRunning: true } actor || _known.Exists(find => find.Actor == actor)) return;
        var find = actor switch
        {
            UniqueTerrainSpawned_SelfGivenBase { IsBuried: false, GivenItems: [var given, ..] } unique =>
                new Find(actor, given.ItemKey.name, unique.Container, IsUnique: true),
            Actor_RuneBox box => new(actor, box.GetVariable<ItemKeyProvider>().Value.name, box.Container, IsUnique: true),
            _ when actor.TryGetDataSet<DS_TerrainSpawned>() is { } spawned && !actor.TryGetDataSet<DS_MineResource>(out _) =>
                new(actor, spawned.ItemKey.name, spawned.StableSceneObject, IsUnique: false),
            _ => null,
        };
        if (find is { IsThere: true }) _known.Add(find);
    }

    sealed record Find(IActor Actor, string Name, SceneObject Look, bool IsUnique)
    {
        readonly Vector2 _seenAt = Actor.transform.Position.XY();

        /// <summary>A pooled actor that is far from its old position now belongs to another find.</summary>
        public bool IsThere => Look.IsAlive() && Look.IsActive && Vector2.Distance(_seenAt, Actor.transform.Position.XY()) < 8;
        /// <summary>Only near the unit, because finds are also hidden when it is far away.</summary>
        public bool WasTaken => Vector2.Distance(_seenAt, PlayerStatus.Position) < 12;
        public Vector2Int Cell => MineMemory.CellOf(Actor.transform.Position.XY());
        public float Reach => IsUnique ? LongDetour : Detour;
        /// <summary>True if its sign shows that more Power is needed.</summary>
        public bool HasRefused { get => field |= Look.GetComponentInChildren<WorldText>() is not null; }
    }
}
