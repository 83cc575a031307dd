/*
 * Turns unlocks, selections, repairs and mission progress into analytic events made of text parts.
 * Each state hooks handlers to game events in OnEnter and pairs each subscription with an
 * UntilExit call that removes it, so a state reports only while it is active. The shared base
 * class supplies the watching of locks and the lookup of short item names. A handler resolves the
 * name, then passes it to a reporting method that sends one event per measure, such as level or
 * play time. States that use a service or data set fetch it in OnGetData, which has to run before
 * OnEnter.
 */
namespace Blastrix;

/// <summary>Base class for senders that report when items are unlocked. Only items that are locked on entry are watched.</summary>
public abstract class UnlockAnalyticsBaseState : HandleAnalyticEventsBaseState
{
    protected void WatchLocks(ItemRepresentationList items, Action<string> onUnlocked)
    {
        foreach (var context in items.DSContextDictionary.Values)
        {
            // One pattern covers three reasons to skip an entry: it has no lock data, it is
            // already unlocked, or it has no lock object. The check is made once, so an item added
            // to the list later isn't watched until the state is entered again.
            if (context.GetDataSet<DS_LockedItem>() is not { IsUnlocked: false, Lock: { } itemLock }) continue;
            itemLock.OnCompletedFirstTime += onUnlocked;
            // The lambda captures the itemLock of this pass of the loop, so each lock gets its own
            // removal. The same onUnlocked delegate is used for adding and removing, which is what
            // makes the removal match.
            UntilExit(() => itemLock.OnCompletedFirstTime -= onUnlocked);
        }
    }

    /// <summary>
    /// For keys that come from a lock and are expected to resolve. Keys that may be empty or
    /// unknown go through TryGetName instead.
    /// </summary>
    protected static string NameOf(string itemKey) => HInventoryExtensions.GetItemKeyProviderFromItemKey(itemKey).MinimizedKey;

    protected static bool TryGetName(string? itemKey, [NotNullWhen(true)] out string? itemName)
    {
        // The empty check comes first, so the lookup only sees a key with content. Either failure
        // gives null, and the method then returns false.
        itemName = !string.IsNullOrEmpty(itemKey) && HInventoryExtensions.TryGetItemKeyProviderFromItemKey(itemKey, out var item)
            ? item.MinimizedKey : null;
        return itemName is not null;
    }
}

public class State_AbilityUnlockAnalytic : UnlockAnalyticsBaseState
{
    [Authored] ItemRepresentationList _abilities;

    protected override void OnEnter()
    {
        base.OnEnter();
        WatchLocks(_abilities, OnUnlocked);
    }

    /// <summary>
    /// Cuts the prefix from the reported name: "Ability_Dash" is sent as "Dash". A name without it
    /// is sent unchanged.
    /// </summary>
    void OnUnlocked(string itemKey) => SendInterLayerEvent(NameOf(itemKey).Replace("Ability_", ""));

    void SendInterLayerEvent(string abilityName)
    {
        Send("Discover", abilityName, "Attempt", GetAttemptCountText());
        Send("Discover", abilityName, "Level", GetPlayerLevelRawText());
        Send("Discover", abilityName, "PlayTime", GetPlayTimeTextRaw());
    }
}

public class State_BlastrixRuneAnalyticEventsState : UnlockAnalyticsBaseState
{
    /// <summary>Parts of the name of the first rune that players get, for which the run is reported too.</summary>
    [Authored] string[] _firstRune = ["Climber", "Common"];
    IRuneSlotController _runeSlotController = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        // OnEnter subscribes to this service without a null check, so it must be set here first.
        _runeSlotController = GlobalServices.GetService<IRuneSlotController>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        WatchLocks(DS_RuneGlobal.GlobalSingle.RuneList, OnUnlocked);
        _runeSlotController.OnRuneSlotChanged += OnRunePlugged;
        UntilExit(() => _runeSlotController.OnRuneSlotChanged -= OnRunePlugged);
    }

    void OnUnlocked(string itemKey) => Report("Unlock", NameOf(itemKey));

    void OnRunePlugged(int slot, string? oldRune, string? pluggedRune)
    {
        // An empty or unknown key, such as null for a slot left without a rune, sends nothing. The
        // slot and the old rune are not reported.
        if (TryGetName(pluggedRune, out var rune)) Report("Selected", rune);
    }

    void Report(string what, string rune)
    {
        // The attempt is added only if the name contains each of the parts, in whatever order and
        // with matching case. With the default parts, "Rune_Climber_Common" qualifies and
        // "Rune_Climber_Rare" doesn't. An empty array would let all runes qualify.
        if (Array.TrueForAll(_firstRune, rune.Contains)) Send("Rune", what, rune, "Attempt", GetAttemptCountText());
        Send("Rune", what, rune, "Level", GetPlayerLevelRawText());
        Send("Rune", what, rune, "PlayTime", GetPlayTimeTextRaw());
    }
}

/// <summary>Reports which skins the player unlocks, selects and repairs.</summary>
public class State_BlastrixSkinAnalyticEventsState : UnlockAnalyticsBaseState
{
    [Authored, Resolved] DSVarGetter<string> _selectedBlastrix = DSVarGetter<string>.SingleGlobal();
    /// <summary>A part of the name of the first skin that players get, for which the run is reported too.</summary>
    [Authored] string _firstSkin = "Default_Yellow";
    DS_UnlockedEquipments _unlockedEquipments = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _unlockedEquipments = GlobalDataSets.GetDataSet<DS_UnlockedEquipments>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        WatchLocks(DS_PlayerShellSkinLogic.GlobalSingle.AvailableSkins, OnUnlocked);
        _unlockedEquipments.FixedBlastrixs.onElementAdded += OnBlastrixFixed;
        UntilExit(() => _unlockedEquipments.FixedBlastrixs.onElementAdded -= OnBlastrixFixed);
        // Reacts to changes only: the skin that is already selected on entry is not reported.
        _selectedBlastrix.onValueChanged += OnSelectedBlastrixChanged;
        UntilExit(() => _selectedBlastrix.onValueChanged -= OnSelectedBlastrixChanged);
    }

    void OnUnlocked(string itemKey) => Report("Unlock", NameOf(itemKey));

    void OnSelectedBlastrixChanged(IDataSetContext? context, string? old, string? selectedBlastrixName)
    {
        if (TryGetName(selectedBlastrixName, out var skin)) Report("Selected", skin);
    }

    /// <summary>
    /// Goes straight to ReportProgress, so a repair never sends the attempt, not even for the first
    /// skin. The name is sent as received, without a key lookup.
    /// </summary>
    void OnBlastrixFixed(string blastrixName) => ReportProgress("Fixed", blastrixName);

    void Report(string what, string skin)
    {
        // One contained part is enough here, so longer names that include it count as the first
        // skin too.
        if (skin.Contains(_firstSkin)) Send("BlastrixSkin", what, skin, "Attempt", GetAttemptCountText());
        ReportProgress(what, skin);
    }

    void ReportProgress(string what, string skin)
    {
        Send("BlastrixSkin", what, skin, "Level", GetPlayerLevelRawText());
        Send("BlastrixSkin", what, skin, "PlayTime", GetPlayTimeTextRaw());
    }
}

public class State_MissionAnalytics : UnlockAnalyticsBaseState
{
    /// <summary>Part of the event's established name.</summary>
    const string SectionSuffix = " (Norvane.Inventory.ItemKeyProvider)";

    [Authored] ItemRepresentationList _missionSections;
    IMissionsController _missionsController = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _missionsController = GlobalServices.GetService<IMissionsController>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _missionsController.OnMissionSectionUnlocked += OnMissionSectionUnlocked;
        UntilExit(() => _missionsController.OnMissionSectionUnlocked -= OnMissionSectionUnlocked);
        foreach (var section in _missionSections.DSContextDictionary.Values) WatchSection(section);
    }

    void WatchSection(IDataSetContext section)
    {
        // The dictionary key is kept along with the context because it identifies the mission when
        // its completion is reported.
        foreach (var (key, context) in section.GetDataSet<DS_MissionSection>().Missions.DSContextDictionary)
        {
            // Leaves out missions that are already completed and those whose type can't announce a
            // first completion.
            if (context.GetDataSet<DS_MissionItem>() is not { IsCompleted: false, Mission: ICompleteFirstTimeInforming mission }) continue;
            // Some missions pass the key of the item that had to be unlocked.
            void OnCompleted(string itemKey) => OnMissionCompleted(key);
            // OnCompleted ignores its argument and uses the key captured in this pass, so the
            // right mission is reported whatever the event passes.
            mission.OnCompletedFirstTime += OnCompleted;
            UntilExit(() => mission.OnCompletedFirstTime -= OnCompleted);
        }
        // Claims are watched once per section, outside the loop and whatever the state of its
        // missions, since a mission that was skipped above as completed may still have its reward
        // claimed.
        var claims = section.GetDataSet<DS_MissionSectionPersistent>();
        claims.OnMissionClaimed += OnMissionRewardClaimed;
        UntilExit(() => claims.OnMissionClaimed -= OnMissionRewardClaimed);
    }

    void OnMissionCompleted(string itemKey)
    {
        if (TryGetName(itemKey, out var mission)) Report("MissionCompleted", mission);
    }

    void OnMissionRewardClaimed(ItemKeyProvider mission) => Report("MissionRewardClaimed", mission.MinimizedKey);
    /// <summary>
    /// Uses the asset's name plus the suffix rather than MinimizedKey. Changing either part would
    /// split the event's history under two names.
    /// </summary>
    void OnMissionSectionUnlocked(ItemKeyProvider section) => Report("MissionSectionUnlocked", section.name + SectionSuffix);

    void Report(string what, string item) => Send("Missions", what, item, "PlayTime", GetPlayTimeTextRaw());
}
