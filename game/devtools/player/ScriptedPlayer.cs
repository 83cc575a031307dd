namespace Blastrix;

/// <summary>
/// Plays the game like a calm person, to measure the game's pace. It only knows what is on the screen, and only uses keys and mouse. It
/// never gives itself anything, makes no real purchases, and only watches ads for the extras. To teach it a feature, add a
/// <see cref="Skill"/>.
/// </summary>
public sealed class ScriptedPlayer
{
    const float Pause = 0.25f, LongestWait = 30, LongestRound = 720;
    /// <summary>How many times in a row a skill may fail to press a button.</summary>
    const int MaxMishaps = 3;

    /// <summary>In order of priority: the first one that is due runs.</summary>
    readonly Skill[] _skills;
    readonly GoForFinds _finds = new();
    readonly FollowStory _story = new();
    readonly Dictionary<Skill, int> _mishaps = [];
    readonly Reflexes _reflexes;
    Task? _playing;

    /// <param name="earlier">The player before a restart of the game. The new one knows its mines and continues its timeline.</param>
    public ScriptedPlayer(ScriptedPlayer? earlier = null)
    {
        (Memory, Timeline) = (earlier?.Memory ?? new(), earlier?.Timeline ?? new());
        if (earlier is not null) Timeline.Resume();
        (Legs, _reflexes) = (new(Hands, Mine), new(Hands));
        var descend = new Descend();
        _skills =
        [
            new TriplePrize(), new AnswerPanels(), new PlayEvent(), new FollowTheHand(), new ClosePanels(), new TakeFirstLessons(),
            new ReturnToPlainBomb(),
            new SellHaul(), new OpenBoxes(), new ClaimDepthReward(), new ClaimMissions(), new LeaveStore(), new CollectDiscoveries(),
            new UseExtras(),
            new SlotRunes(), new BuyAttributes(), new BuyBombs(), new WearLavaSkin(_story), new TravelToMap(), new StartRun(),
            new PlayPlinko(),
            new GiveUp(), new FightBosses(), new CounterDash(), new PassChamber(), new CrossBossArena(),
            new GoHome(), new CrossVoid(), new CatchTreasureBug(), new FightEnemies(),
            new CrossMaze(), new TakeRocketShortcut(), new RideUpForErrand(), new VisitMachine(), new FetchGear(), new RepairPlatform(),
            new OpenMedallionGate(),
            new LureTreasureBug(), _story, new CollectFuel(_story), new SearchForVein(), new FollowMarker(), new RidePipe(),
            _finds, descend, new MarkVein(), new UseAbilities(), new ThrowSpecialBomb(), new DigForOre(descend),
        ];
        foreach (var skill in _skills) skill.Player = this;
    }

    /// <summary>Raised after each turn, with a line that says when, where and what.</summary>
    public event Action<string>? TurnTaken;

    public Hands Hands { get; } = new();
    public PlayerMemory Memory { get; }
    public MineMemory Mine { get; private set; } = new();
    public Legs Legs { get; private set; }
    public PlayerTimeline Timeline { get; }
    /// <summary>If true, sells each haul with a ticket if it has one. Otherwise it never uses them.</summary>
    public bool SpendsTickets { get; set; }
    /// <summary>If true, takes all that is free beside the story: letters, the season pass, spins, the challenge and events.</summary>
    public bool UsesExtras { get; set; }
    /// <summary>If true, ignores the hand of each tutorial after the first ones, unless there is no other way on.</summary>
    public bool IgnoresHands { get; set; }
    /// <summary>The button that a tutorial points at, unless the player ignores it.</summary>
    public Button? Hand => FocusRequestProvider.FocusedButton is { } button && !(IgnoresHands && CanIgnore(button)) ? button : null;
    /// <summary>The skill that ran last.</summary>
    public Skill? Doing { get; private set; }
    internal T SkillOf<T>() where T : Skill => _skills.OfType<T>().Single();
    /// <summary>The depth of the highest place that a skill wants to visit; null if there is none.</summary>
    public float? ErrandDepth => _skills.Min(skill => skill.ErrandDepth);
    /// <summary>The map to play on. The player goes there the next time it is at the base, if the map is unlocked.</summary>
    public ItemKeyProvider? Destination { get; set; }

    /// <summary>Call it once per frame; the player pauses otherwise. Throws if the player is stuck.</summary>
    public void Tick()
    {
        _playing ??= Play();
        Hands.Resume();
        _reflexes.Tick();
        if (_playing.IsFaulted) _playing.GetAwaiter().GetResult();
    }

    // An explanation covers the buttons that it is about.
    bool CanIgnore(Button button) => GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage == InitialTutorialStage.Completed
        && !button.name.EndsWith("Lesson") && (PlayerStatus.IsInRun || Hands.CanPush("Dig") || ClosePanels.Exits.Any(Hands.CanPush));

    async Task Play()
    {
        // Counted here, because the clock keeps running while the player pauses.
        var waited = 0f;
        while (true)
        {
            RecallActiveMap();
            Timeline.Observe();
            if (PlayerStatus.IsInRun) Mine.Deepest = Math.Max(Mine.Deepest, PlayerStatus.Depth);
            if (PlayerStatus.IsInRun && PlayerStatus.HealthShare <= 0) Mine.MarkMishap();
            _finds.Observe();
            _story.Observe();
            if (Timeline.Seconds - Timeline.Round.Start > LongestRound)
                throw new TimeoutException($"run {Timeline.Round.Number} never ends.");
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
            else throw new TimeoutException(
                $"the player does not know what to do. It can press: {string.Join(", ", Hands.ButtonsInReach)}.");
        }
    }

    // A tutorial or a reward can appear between any two clicks. Then the skill is aborted, and others handle what is on the screen.
    async Task TakeTurn(Skill skill)
    {
        Doing = skill;
        var note = "";
        try
        {
            await skill.Act();
            _mishaps.Remove(skill);
        }
        catch (OutOfReachException mishap) when (_mishaps.GetValueOrDefault(skill) < MaxMishaps)
        {
            _mishaps[skill] = _mishaps.GetValueOrDefault(skill) + 1;
            note = mishap.Message;
        }
        TurnTaken?.Invoke(
            $"{Timeline.Seconds / 60,7:0.00} {skill.GetType().Name,-18} {(PlayerStatus.HasUnit ? PlayerStatus.Brief : "")} {note}");
    }

    /// <summary>Each map has its own holes, so each has its own memory.</summary>
    void RecallActiveMap()
    {
        if (!GlobalDataSets.TryGetDataSet<DS_MapLoad>(out var maps) || maps.ActiveMap is not { } map) return;
        var mine = Memory.Of(map);
        if (mine != Mine) (Mine, Legs) = (mine, new(Hands, mine));
    }
}

/// <summary>One thing that the scripted player can do.</summary>
public abstract class Skill
{
    public ScriptedPlayer Player { get; set; } = null!;

    public abstract bool IsDue { get; }
    /// <summary>The depth of a place that it wants to visit. If that is above the base, the run starts with a ride up the pipe.</summary>
    public virtual float? ErrandDepth => null;

    protected Hands Hands => Player.Hands;
    protected PlayerRound Round => Player.Timeline.Round;
    /// <summary>The coins that are not saved for a platform.</summary>
    protected int SpareCoins => PlayerStatus.Coins - (KnownPlatform.WantedWith(Player.Mine)?.Price ?? 0);
    /// <summary>True at the base without an open panel.</summary>
    protected bool IsInMenu => PlayerStatus.IsAtBase && Hands.CanPush("Dig");

    /// <summary>Keep it short, so that more urgent skills can run.</summary>
    public abstract Task Act();

    /// <summary>The button has no label, and does nothing, while the base shows what the last run has brought.</summary>
    protected async Task OpenUpgrades()
    {
        await Hands.WaitUntil(() => OnScreen.FindShowing("UpgradeButton/Label").Any(), 30);
        await Hands.MustPush("UpgradeButton");
    }

    /// <summary>Waits for a panel that has just opened. If a tutorial starts there, the skill should return.</summary>
    protected async Task<bool> LessonBegins() =>
        !Lessons.AreSkipped && await Hands.WaitUntil(() => Player.Hand is not null, 0.8f);
}
