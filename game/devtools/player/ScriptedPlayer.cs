namespace Blastrix;

/// <summary>
/// Plays the game as an unhurried person would, to measure its pace. It knows what the screen shows and acts through keys and mouse
/// alone: it never gives itself anything, watches no clip and makes no purchase. To teach it a feature, add a <see cref="Skill"/>.
/// </summary>
public sealed class ScriptedPlayer
{
    const float Pause = 0.25f, LongestWait = 30, LongestRound = 720;
    /// <summary>How often in a row a skill may miss one of its buttons.</summary>
    const int MostMishaps = 3;

    /// <summary>The first one that is due gets the turn.</summary>
    readonly Skill[] _skills;
    readonly GoForFinds _finds = new();
    readonly FollowStory _story = new();
    readonly Dictionary<Skill, int> _mishaps = [];
    readonly Reflexes _reflexes;
    Task? _playing;

    /// <param name="earlier">The player before a restart of the game. The new one remembers its mines and continues its timeline.</param>
    public ScriptedPlayer(ScriptedPlayer? earlier = null)
    {
        (Memory, Timeline) = (earlier?.Memory ?? new(), earlier?.Timeline ?? new());
        if (earlier is not null) Timeline.Resume();
        (Legs, _reflexes) = (new(Hands, Mine), new(Hands));
        var descend = new Descend();
        _skills =
        [
            new AnswerPanels(), new FollowTheHand(), new ClosePanels(), new TakeFirstLessons(), new ReturnToPlainBomb(),
            new SellHaul(), new OpenBoxes(), new ClaimDepthReward(), new ClaimMissions(), new LeaveStore(), new CollectDiscoveries(),
            new SlotFirstRune(), new BuyAttributes(), new BuyBombs(), new WearLavaSkin(_story), new TravelToMap(), new StartRun(), new PlayPlinko(),
            new GiveUp(), new FightBosses(), new CounterDash(), new PassChamber(), new CrossBossArena(),
            new GoHome(), new CrossVoid(), new CatchTreasureBug(), new FightEnemies(),
            new CrossMaze(), new TakeRocketShortcut(), new RideUpForErrand(), new VisitMachine(), new FetchGear(), new RepairPlatform(), new OpenMedallionGate(),
            new LureTreasureBug(), _story, new CollectFuel(_story), new SearchForVein(), new FollowMarker(), new RidePipe(),
            _finds, descend, new MarkVein(), new UseAbilities(), new ThrowSpecialBomb(), new DigForOre(descend),
        ];
        foreach (var skill in _skills) skill.Player = this;
    }

    /// <summary>Raised after each turn with a line that says when, where and what.</summary>
    public event Action<string>? TurnTaken;

    public Hands Hands { get; } = new();
    public PlayerMemory Memory { get; }
    public MineMemory Mine { get; private set; } = new();
    public Legs Legs { get; private set; }
    public PlayerTimeline Timeline { get; }
    /// <summary>Whether it sells each haul with a ticket, if it has one. Otherwise it saves them all.</summary>
    public bool SpendsTickets { get; set; }
    /// <summary>The skill that had the last turn.</summary>
    public Skill? Doing { get; private set; }
    internal T SkillOf<T>() where T : Skill => _skills.OfType<T>().Single();
    /// <summary>The depth of the highest place that a skill needs to get to; null if there is none.</summary>
    public float? ErrandDepth => _skills.Min(skill => skill.ErrandDepth);
    /// <summary>The map to play on. The player goes there when it is next at the base, if the map is unlocked.</summary>
    public ItemKeyProvider? Destination { get; set; }

    /// <summary>Call it once a frame; the player pauses while nobody does. Throws if it is stuck.</summary>
    public void Tick()
    {
        _playing ??= Play();
        Hands.Resume();
        _reflexes.Tick();
        if (_playing.IsFaulted) _playing.GetAwaiter().GetResult();
    }

    async Task Play()
    {
        // Counted here, since the clock also runs while the player pauses.
        var waited = 0f;
        while (true)
        {
            RecallActiveMap();
            Timeline.Observe();
            if (PlayerStatus.IsInRun) Mine.Deepest = Math.Max(Mine.Deepest, PlayerStatus.Depth);
            if (PlayerStatus.IsInRun && PlayerStatus.HealthShare <= 0) Mine.MarkMishap();
            _finds.Observe();
            _story.Observe();
            if (Timeline.Seconds - Timeline.Round.Start > LongestRound) throw new TimeoutException($"run {Timeline.Round.Number} never ends.");
            if (Array.Find(_skills, skill => skill.IsDue) is { } due)
            {
                await TakeTurn(due);
                waited = 0;
                await Hands.NextFrame;
            }
            else if (waited < LongestWait)
            {
                await Hands.Wait(Pause);
                waited += Pause;
            }
            else throw new TimeoutException($"the player does not know what to do. It can press: {string.Join(", ", Hands.ButtonsInReach)}.");
        }
    }

    // A lesson or a reward can come between any two clicks. The skill is then dropped, and others deal with what is on the screen.
    async Task TakeTurn(Skill skill)
    {
        Doing = skill;
        var note = "";
        try
        {
            await skill.Act();
            _mishaps.Remove(skill);
        }
        catch (OutOfReachException mishap) when (_mishaps.GetValueOrDefault(skill) < MostMishaps)
        {
            _mishaps[skill] = _mishaps.GetValueOrDefault(skill) + 1;
            note = mishap.Message;
        }
        TurnTaken?.Invoke($"{Timeline.Seconds / 60,7:0.00} {skill.GetType().Name,-18} {(PlayerStatus.HasUnit ? PlayerStatus.Brief : "")} {note}");
    }

    /// <summary>Each map has its own holes, so the player remembers each one apart.</summary>
    void RecallActiveMap()
    {
        if (!GlobalDataSets.TryGetDataSet<DS_MapLoad>(out var maps) || maps.ActiveMap is not { } map) return;
        var mine = Memory.Of(map);
        if (mine != Mine) (Mine, Legs) = (mine, new(Hands, mine));
    }
}

/// <summary>One thing that the scripted player knows how to do.</summary>
public abstract class Skill
{
    public ScriptedPlayer Player { get; set; } = null!;

    public abstract bool IsDue { get; }
    /// <summary>The depth of a place that it needs to get to. If that is above the base, the run begins with the pipe.</summary>
    public virtual float? ErrandDepth => null;

    protected Hands Hands => Player.Hands;
    protected PlayerRound Round => Player.Timeline.Round;
    /// <summary>The coins that are not set aside for a platform.</summary>
    protected int SpareCoins => PlayerStatus.Coins - (KnownPlatform.WantedWith(Player.Mine)?.Price ?? 0);
    /// <summary>At the base, with no panel in the way.</summary>
    protected bool IsInMenu => PlayerStatus.IsAtBase && Hands.CanPush("Dig");

    /// <summary>Keep it short, so that more urgent skills get their turn.</summary>
    public abstract Task Act();

    /// <summary>Looks at a panel that has just opened. If a lesson begins there, the skill should leave the turn to it.</summary>
    protected async Task<bool> LessonBegins() =>
        !Lessons.AreSkipped && await Hands.WaitUntil(() => FocusRequestProvider.FocusedButton is not null, 0.8f);
}
