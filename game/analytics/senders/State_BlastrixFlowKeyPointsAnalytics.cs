/*
 * Follows the player along a fixed list of milestones and reports each to the attribution service
 * and as analytics events. On entry a routine starts that calls Evaluate once a second. Evaluate
 * finds the first key point whose saved flag is not set, tests its condition, and if it holds sets
 * the flag, saves and sends. The flags live in a persistent data set, so a later session carries
 * on where the last one stopped. The routine ends once the whole list has been sent.
 */
namespace Blastrix;

/// <summary>Reports how far the player gets: a fixed order of key points, each once per save. Each one waits for those before it.</summary>
public class State_BlastrixFlowKeyPointsAnalytics : HandleAnalyticEventsBaseState
{
    /// <summary>
    /// Returns a reference to the flag and not its value, so that Evaluate can read and set the
    /// same field in the data set.
    /// </summary>
    delegate ref bool Flag(DS_BlastrixAnalyticsGlobalPersistent flags);

    /// <param name="AdjustEventID">The event's name in the attribution service, for reference.</param>
    /// <param name="AdjustKey">The event's token there.</param>
    record KeyPoint(string Name, Flag IsSent, string AdjustEventID, string AdjustKey,
        Func<State_BlastrixFlowKeyPointsAnalytics, bool> IsReached);

    /// <summary>
    /// The order is the order of reporting. A point inserted in the middle also holds back the
    /// unsent ones after it in existing saves, until it is reached itself. The conditions get the
    /// state as a parameter because the table is static while the keys and data sets belong to the
    /// instance. The number in a depth name is not the threshold: DozidirerDepth10 needs a MaxDepth
    /// of 220.
    /// </summary>
    static readonly KeyPoint[] _keyPoints =
    [
        new("TenBlasts", flags => ref flags.TenBlastSent, "ten_blasts", "w2nq8r",
            state => state._playerStatsPersistent.UsedBombCount >= 11),
        new("OneUpgrade", flags => ref flags.OneUpgradeSent, "one_upgrade", "t7xb3m",
            state => BRIXPlayerHelper_Upgrade.AllUpgradableAttributes.Sum(state.GetItemCount) >= 1),
        new("FindMiniMap", flags => ref flags.FindMiniMapSent, "find_minimap", "k4pz9c", state => IsUnlocked(state._miniMapAbilityKey)),
        new("PowerUpgrade", flags => ref flags.PowerUpgradeSent, "bombpower_upgrade", "n8dw2e",
            state => state.GetItemCount(state.PowerUpgradeKey) >= 1),
        new("FindSonar", flags => ref flags.FindSonarSent, "find_sonar", "y3ra6b", state => IsUnlocked(state._sonarAbilityKey)),
        new("BuildSecondBase", flags => ref flags.BuildSecondBaseSent, "establish_secondbase", "e9kc1v",
        state => state.GetItemCount(state._secondBaseKey) >= 1),
        new("FindJump", flags => ref flags.FindJumpSent, "discover_blastrixjump", "q2bk9x", state => IsUnlocked(state._jumpAbilityKey)),
        new("KillSkeletons", flags => ref flags.KillSkeletonsSent, "kill_skeletons", "b1wn4t",
            state => state.StatsOf(state._basePlanetKey) is { AttackFirstCompleteTime.Count: > 0 }),
        new("Has170Power", flags => ref flags.Has170PowerSent, "bombpower_170", "x8ev2k",
            _ => GlobalServices.GetService<IGlobalAttributeProvideService>()
                .GetAttributeStatus(BlastrixAttributeType.Power).FinalValue >= 170),
        new("Kill2MineBugs", flags => ref flags.Kill2MineBugSent, "killtwo_minebugs", "r5zm7q", _ => KilledMineBugs >= 2),
        new("Kill4MineBugs", flags => ref flags.Kill4MineBugSent, "killfour_minebugs", "p3ty7w", _ => KilledMineBugs >= 4),
        new("Collect20Rubies", flags => ref flags.Collect20RubiesSent, "collect_rubies", "d6zr1a",
            state => state.StatsOf(state._basePlanetKey)?.CollectedMines.GetValueOrDefault(state._rubyKey.MinimizedKey) >= 20),
        new("FindZION", flags => ref flags.FindZIONSent, "find_zion", "z7uc3n",
            state => GlobalServices.GetService<IMissionsController>().IsMissionSectionUnlocked(state._energyCellSectionKey)),
        new("Collect10MinesInDozidirer", flags => ref flags.Collect10MinesInDozidirerSent, "collect10mines_dozidirer", "v1gm8d",
            state => state.StatsOf(state._dozidirerKey)?.CollectedMineCount >= 10),
        new("Collect1Fossil", flags => ref flags.Collect1FossilSent, "findfossil_dozidirer", "a9xp4y",
            state => DS_MapLogic.GlobalSingle.RegularMaps.KeyDictionary.Values.Any(
                map => state.StatsOf(map) is { CollectedFossils.Count: > 0 })),
        new("DozidirerDepth10", flags => ref flags.DozidirerDepth10Sent, "dozidirer_depth10", "h2ew6s",
            state => state.HasReached(state._dozidirerKey, 220)),
        new("DozidirerDepth20", flags => ref flags.DozidirerDepth20Sent, "dozidirer_depth20", "c5nz8u",
            state => state.HasReached(state._dozidirerKey, 375)),
        new("DesertDepth20", flags => ref flags.DesertDepth20Sent, "desert_depth20", "m3qy7e",
            state => state.HasReached(state._basePlanetKey, 550)),
        new("DesertDepth30", flags => ref flags.DesertDepth30Sent, "desert_depth30", "s8vb2o",
            state => state.HasReached(state._basePlanetKey, 725)),
        new("BeachDepth00", flags => ref flags.BeachDepth00Sent, "beach_depth00", "g4ra9w",
            state => state.HasReached(state._beachPlanetKey, 365)),
        new("BeachDepth10", flags => ref flags.BeachDepth10Sent, "beach_depth10", "u7ce3z",
            state => state.HasReached(state._beachPlanetKey, 820)),
        new("MoonDepth00", flags => ref flags.MoonDepth00Sent, "moon_depth00", "n1xw5r",
            state => state.HasReached(state._moonPlanetKey, 195)),
    ];

    /// <summary>
    /// The key points look up their items, maps and mission section through these authored keys, so
    /// a wrong key here stalls the list at that point.
    /// </summary>
    [Authored] ItemKeyProvider _miniMapAbilityKey, _sonarAbilityKey, _jumpAbilityKey;
    [Authored] ItemKeyProvider _secondBaseKey;
    [Authored] ItemKeyProvider _basePlanetKey, _dozidirerKey, _beachPlanetKey, _moonPlanetKey;
    [Authored] ItemKeyProvider _rubyKey;
    [Authored] ItemKeyProvider _energyCellSectionKey;
    /// <summary>
    /// The three data sets are filled in OnGetData, which has to run before the routine makes its
    /// first check.
    /// </summary>
    DS_PlayerStatsPersistent _playerStatsPersistent = null!;
    DS_MapStatPersistent _mapStatPersistent = null!;
    DS_BlastrixAnalyticsGlobalPersistent _pers = null!;

    /// <summary>
    /// Read afresh on each check. Both bug key points use this one count, so with four kills the
    /// second of them can follow on the next check.
    /// </summary>
    static int KilledMineBugs => GlobalDataSets.GetDataSet<DS_TreasureBugStatPersistent>().KilledMineBugCount;

    protected override void OnGetData()
    {
        base.OnGetData();
        _playerStatsPersistent = GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>();
        _mapStatPersistent = GlobalDataSets.GetDataSet<DS_MapStatPersistent>();
        _pers = GlobalDataSets.GetDataSet<DS_BlastrixAnalyticsGlobalPersistent>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(MainRoutine());
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Stopping is harmless to progress, because the flags are saved and the next entry starts
        // again from the first unsent point.
        StopAllRoutines();
    }

    IEnumerator MainRoutine()
    {
        while (Evaluate()) yield return Wait.Seconds(1);
    }

    /// <summary>Checks the next key point. Returns false once all have been sent.</summary>
    bool Evaluate()
    {
        // At most one point is sent per call. If the first three are sent and the next two are
        // already reached, this call sends the fourth and the call a second later sends the fifth.
        foreach (var keyPoint in _keyPoints)
        {
            // Has to stay a ref local: with a plain copy, the assignment below would not reach the
            // data set and nothing new would be saved.
            ref var isSent = ref keyPoint.IsSent(_pers);
            if (isSent) continue;
            // Returning true keeps the routine polling. Later points are not looked at, even if
            // their conditions already hold.
            if (!keyPoint.IsReached(this)) return true;
            isSent = true;
            // Save first: an event may get lost in a crash, but it must not be sent twice.
            _pers.SaveData(null);
            SendEvent(keyPoint.Name, keyPoint.AdjustKey);
            return true;
        }
        return false;
    }

    void SendEvent(string eventName, string adjustKey)
    {
        // The attribution service gets only the token, while the analytics events below carry the
        // readable name.
        GlobalServices.GetService<IAttribution>().Track(new(adjustKey));
        Send("Flow", eventName, "PlayTime", GetPlayTimeTextRaw());
        Send("Flow", eventName, "Attempt", GetAttemptCountRawText());
    }

    /// <summary>
    /// A map without stats gives null, and comparing null with &gt;= is false, so a map that has no
    /// record counts as not reached.
    /// </summary>
    bool HasReached(ItemKeyProvider map, float depth) => StatsOf(map)?.MaxDepth >= depth;
    MapStatPack? StatsOf(ItemKeyProvider map) => _mapStatPersistent.TryGetMapStat(map, out var stats) ? stats : null;

    static bool IsUnlocked(ItemKeyProvider item) => item.GetDataSet<DS_LockedItem>().IsUnlocked;
}
