/*
 * Reports what players do in the world: areas cleared, caves, gates, pinball, bugs, boxes, mazes
 * and spins. Each state subscribes in OnEnter, after the base call, either to a data set's events
 * with a matching UntilExit removal or to an authored event field through RegisterToEventField.
 * The handlers turn the event's arguments into text and pass them to Send, where the order of the
 * parts forms the event. Most handlers keep no state; the box state remembers the run of each
 * denial, and the spin state counts spins.
 */
using System.Runtime.CompilerServices;

namespace Blastrix;

// Each state reports what happens in one part of the world.

public class State_AttackLayerAnalytics : HandleAnalyticEventsBaseState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        // Held in a local so that the removal on exit acts on the very object that was subscribed
        // to.
        var environment = DS_EnvironmentGlobalPersistent.GlobalSingle;
        environment.OnAttackLayerCompleted += OnAttackLayerCompleted;
        UntilExit(() => environment.OnAttackLayerCompleted -= OnAttackLayerCompleted);
    }

    void OnAttackLayerCompleted(string attackID) => Send("Environment", "AttackAreaCompleted", attackID, "Time", GetPlayTimeTextRaw());
}

public class State_HiddenRewardCaveAnalytics : HandleAnalyticEventsBaseState
{
    [Authored] List<DSGetter<DS_HiddenRewardCavesGlobalPersistent>> _hiddenCavesGlobalPersistent = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        // Each getter is resolved against this state's actor. The local inside the loop gives each
        // removal its own data set, so several groups of caves can be watched together. An empty
        // list watches nothing.
        foreach (var getter in _hiddenCavesGlobalPersistent)
        {
            var caves = getter.GetDataSet(Actor)!;
            caves.OnHiddenCaveCollected += OnHiddenCaveCollected;
            UntilExit(() => caves.OnHiddenCaveCollected -= OnHiddenCaveCollected);
            caves.OnHiddenCaveRevealed += OnHiddenCaveRevealed;
            UntilExit(() => caves.OnHiddenCaveRevealed -= OnHiddenCaveRevealed);
        }
    }

    void OnHiddenCaveCollected(string cave) => Send("Environment", "HiddenRewardCaveCollect", cave, GetPlayTimeTextRaw());
    void OnHiddenCaveRevealed(string cave) => Send("Environment", "HiddenRewardCaveReveal", cave, GetPlayTimeTextRaw());
}

public class State_MedallionGateAnalytics : HandleAnalyticEventsBaseState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        var gates = GlobalDataSets.GetDataSet<DS_MedallionGateGlobalPersistent>();
        gates.OnMedallionGateCompleted += OnMedallionGateCompleted;
        UntilExit(() => gates.OnMedallionGateCompleted -= OnMedallionGateCompleted);
    }

    void OnMedallionGateCompleted(string gate) => Send("Environment", "MedallionGateCompleted", gate, GetPlayTimeTextRaw());
}

public class State_PinballAnalytics : HandleAnalyticEventsBaseState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        var tables = DS_PinballPersistent.GlobalSingle;
        tables.OnPrizeClaimed += OnPrizeClaimed;
        UntilExit(() => tables.OnPrizeClaimed -= OnPrizeClaimed);
    }

    /// <summary>
    /// The last part is the number of the prize, not a play time as in the neighbouring states.
    /// </summary>
    void OnPrizeClaimed(string pinballID, int prize) => Send("Environment", "PinballPrizeCollected", pinballID, prize.ToString());
}

public class State_TerrainBugAnalytics : HandleAnalyticEventsBaseState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        var bugs = GlobalDataSets.GetDataSet<DS_TreasureBugStatPersistent>();
        bugs.OnMineBugSpawnCompleted += OnMineBugSpawnCompleted;
        UntilExit(() => bugs.OnMineBugSpawnCompleted -= OnMineBugSpawnCompleted);
        bugs.OnTreasureBugCaught += OnTreasureBugCaught;
        UntilExit(() => bugs.OnTreasureBugCaught -= OnTreasureBugCaught);
    }

    /// <summary>
    /// The area passed by the event is not used; the event is filed under the current map instead.
    /// </summary>
    void OnMineBugSpawnCompleted(string area) => Send("Environment", "MineBugCompleted", GetMapText(), GetPlayTimeTextRaw());
    void OnTreasureBugCaught() => Send("Environment", "TreasureBugKilled", GetMapText(), GetPlayTimeTextRaw());
}

/// <summary>Reports the boxes in the ground that players collect, and those that they cannot get out of hard rock.</summary>
public class State_TerrainSpawnedItemBoxAnalytics : HandleAnalyticEventsBaseState
{
    [Authored] EventField<IActor> _terrainSpawnedInRockDenied = new();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _chestCollectedEvent = new();
    /// <summary>The category of items that can be stuck in hard rock.</summary>
    [Authored] string _inRockCategory = "InRock";
    /// <summary>
    /// The run in which a box was last reported, so that each is only reported once per run. Does not keep the boxes of earlier maps in
    /// memory.
    /// </summary>
    readonly ConditionalWeakTable<IActor, StrongBox<int>> _deniedAttempts = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_terrainSpawnedInRockDenied, OnDenied);
        RegisterToEventField(_chestCollectedEvent, OnCollected);
    }

    /// <summary>
    /// Removes "ItemBox" wherever it occurs in the key, so "ItemBoxGold" is sent as "Gold".
    /// </summary>
    void OnCollected(EventArgs args, TerrainSpawnedItemCollectArgs find) =>
        Send("Environment", "ItemBoxCollected", find.CollectedItemKey.MinimizedKey.Replace("ItemBox", ""));

    void OnDenied(EventArgs args, IActor box)
    {
        // Needs both the spawn data and the category. The data is tested first because the
        // category is read from its item key.
        if (!box.TryGetDataSet<DS_TerrainSpawned>(out var find) || !find.ItemKey.GetCategories().Contains(_inRockCategory)) return;
        // A box seen for the first time gets an entry of -1, which differs from any run count of 0
        // or more, so its first denial passes the check below. Example: in run 4 the first denial
        // turns -1 into 4 and is sent, a second finds 4 and returns, and one in run 5 is sent
        // again.
        var lastAttempt = _deniedAttempts.GetValue(box, static _ => new(-1));
        if (lastAttempt.Value == _persistentAttemptCount) return;
        // Changes the StrongBox that the table already holds, so the entry needs no second write
        // to the table.
        lastAttempt.Value = _persistentAttemptCount;
        Send("Environment", "ItemBoxDenied");
    }
}

public class State_MazeAnalytics : HandleAnalyticEventsBaseState
{
    [Authored] EventField<IActor> _tombBroken = new();
    [Authored] EventField<IActor> _mazeEntered = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_tombBroken, OnTombBroken);
        RegisterToEventField(_mazeEntered, OnMazeEntered);
        var mazes = GlobalDataSets.GetDataSet<DS_MazeStatPersistent>();
        mazes.OnMazeCompleted += OnMazeCompleted;
        UntilExit(() => mazes.OnMazeCompleted -= OnMazeCompleted);
    }

    /// <summary>
    /// Builds the name from category and ID, for example "Ice_Maze2", or from the ID alone if the
    /// category is null or empty.
    /// </summary>
    void OnMazeEntered(EventArgs args, IActor maze) =>
        Send("Maze", "MazeEntered", string.IsNullOrEmpty(maze.CategoryID) ? maze.ActorID : $"{maze.CategoryID}_{maze.ActorID}",
            GetAttemptCountText(), GetPlayTimeTextRaw());

    void OnMazeCompleted(IActor maze, string mazeID)
    {
        // Both events below are measured from the first entry, so without that record neither is
        // sent.
        if (!maze.TryGetDataSet<DS_MazePersistent>(out var firstEntry)) return;
        // The time since the first entry, not since the latest one, is classified and padded to
        // three digits: 45 becomes "045".
        Send("Maze", "MazeCompleted", mazeID, "PassedTime",
            ClassifyPlayTime(PlayDuration - firstEntry.MazeFirstTimeEnterPlayTime).ToString("000"));
        // The first entry is stored as a level count, which is one more than the number of the attempt.
        var attempts = GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount - firstEntry.MazeFirstTimeEnteredAttempt;
        // Both numbers are level counts, so the offset of one cancels out: first entered at 5 and
        // completed at 7 gives 2. Completion in the run of the first entry gives 0.
        Send("Maze", "MazeCompleted", mazeID, "PassedDiveCount", ClassifyCount(attempts).ToString());
    }

    /// <summary>
    /// Padded to at least two digits, so 3 is sent as "03".
    /// </summary>
    void OnTombBroken(EventArgs args, IActor tomb) => Send("Maze", "TombBroken", tomb.GetVariable<int>().Value.ToString("00"));
}

public class State_ItemBoxAnalytics : HandleAnalyticEventsBaseState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        ItemBoxOpenEvent.OnItemBoxOpened += OnItemBoxOpened;
        // The event belongs to the type, not to an instance. A handler left on it would keep this
        // state in memory and go on reporting after exit.
        UntilExit(() => ItemBoxOpenEvent.OnItemBoxOpened -= OnItemBoxOpened);
    }

    void OnItemBoxOpened(ItemBoxOpenEvent opened) =>
        Send("ItemBox", opened.ItemBoxKey.MinimizedKey.Replace("ItemBox_", ""), "Open", "Map", GetMapText());
}

/// <summary>Reports spins and blasts at the Sunken Fair.</summary>
public class State_SpinAnalytics : HandleAnalyticEventsBaseState
{
    /// <summary>
    /// Grows by one per change of the total and isn't reset on entry, so it goes on counting if the
    /// same state object is entered again.
    /// </summary>
    int _spinCountInSession;

    protected override void OnEnter()
    {
        base.OnEnter();
        var fair = DS_SpinEventGlobalPersistent.GlobalSingle;
        fair.SpinEventTotalSpinCount.onValueChanged += OnSpin;
        UntilExit(() => fair.SpinEventTotalSpinCount.onValueChanged -= OnSpin);
        fair.SpinEventTNTCount.onValueChanged += OnBlast;
        UntilExit(() => fair.SpinEventTNTCount.onValueChanged -= OnBlast);
    }

    void OnSpin(int oldCount, int newCount)
    {
        // Counted before reporting, so the first spin is classified as 1 rather than 0.
        _spinCountInSession++;
        Report("Spin");
    }

    /// <summary>
    /// Doesn't raise the spin count: a blast is reported with the number of spins so far, which is
    /// 0 if none came before it.
    /// </summary>
    void OnBlast(int oldCount, int newCount) => Report("TNT");

    void Report(string what)
    {
        Send("SpinEvent", what, "PlayerLevel", GetPlayerLevelRawText());
        Send("SpinEvent", what, "SpinCountInSession", ClassifyCount(_spinCountInSession).ToString());
    }
}
