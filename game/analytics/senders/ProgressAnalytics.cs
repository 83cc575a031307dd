/*
 * Turns level-ups, upgrades and prestige resets into analytics events, which go out through the
 * inherited Send. Each state subscribes when it is entered. The level-up and reset states queue
 * the matching unsubscribe with UntilExit straight away, so the two stay paired. The handlers read
 * the player's progress when an event arrives and send one event for each value, so a single
 * level-up gives four.
 */
namespace Blastrix;

public class State_LevelUpAnalytic : HandleAnalyticEventsBaseState
{
    [Authored] AsyncEventField<PlayerLevelChangedArgs> _onLevelChangedAsync = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _onLevelChangedAsync.TryRegisterEvent(Actor, OnLevelUp, "Analytic");
        UntilExit(() => _onLevelChangedAsync.TryUnregisterEvent(Actor));
    }

    void OnLevelUp(IEventContext? context, PlayerLevelChangedArgs args)
    {
        // The async operation is finished before the sends, so the reporting does not hold it
        // open.
        _onLevelChangedAsync.FinishOperation();
        Send("LevelUp", "Attempt", GetAttemptCountRawText());
        Send("LevelUp", "PlayTime", GetPlayTimeTextRaw());
        Send("LevelUp", "Map", GetMapText());
        // The level comes from the inherited PlayerLevel and not from the args. It is padded to
        // two digits, so 7 is sent as "07".
        Send("LevelUp", "Level", PlayerLevel.ToString("D2"));
    }
}

/// <summary>Reports upgrades of attributes, abilities and bombs.</summary>
public class State_UpgradeAnalytic : HandleAnalyticEventsBaseState
{
    [Authored] EventField<UpgradedArgs> _upgradedEventSignal = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_upgradedEventSignal, OnUpgraded);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Drops the second event of a report that is still waiting for its next frame.
        StopAllRoutines();
    }

    /// <summary>
    /// The prefixes are cut from the key, so "Attribute_Power" is reported as "Power".
    /// </summary>
    void OnUpgraded(EventArgs args, UpgradedArgs upgrade) =>
        StartRoutine(Report(upgrade.UpgradedItem.MinimizedKey.Replace("Attribute_", "").Replace("Ability_", ""), upgrade.UpgradedLevel));

    IEnumerator Report(string upgradeName, int upgradeLevel)
    {
        // The classified level is part of the event's path, padded to three digits: 5 gives "005".
        var level = ClassifyUpgradeLevel(upgradeLevel).ToString("000");
        Send("Upgrade_" + upgradeName, level, "PlayTime", GetPlayTimeTextRaw());
        // Spreads the two events over two frames. The attempt count is read only after this wait.
        yield return null;
        Send("Upgrade_" + upgradeName, level, "Attempt", GetAttemptCountRawText());
    }
}

/// <summary>Reports whether players reset a map when they can, and how much they have bought.</summary>
public class State_PrestigeResetAnalytics : HandleAnalyticEventsBaseState
{
    /// <summary>
    /// Set in OnGetData, which has to run before OnEnter subscribes to it.
    /// </summary>
    DS_PrestigeGlobal _prestigeGlobal = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _prestigeGlobal = DS_PrestigeGlobal.GlobalSingle;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _prestigeGlobal.OnPrestigeEnded += OnPrestigeEnded;
        UntilExit(() => _prestigeGlobal.OnPrestigeEnded -= OnPrestigeEnded);
        _prestigeGlobal.OnPrestigeDeclined += OnPrestigeDeclined;
        UntilExit(() => _prestigeGlobal.OnPrestigeDeclined -= OnPrestigeDeclined);
    }

    void OnPrestigeEnded(ItemKeyProvider map) => Report("Ended", map);
    /// <summary>
    /// A decline brings no map with it, so the active one is used. If that is null, Report sends
    /// "NoMap".
    /// </summary>
    void OnPrestigeDeclined() => Report("Declined", _mapLoad.Required.ActiveMap);

    void Report(string decision, ItemKeyProvider? map)
    {
        var mapKey = map?.MinimizedKey ?? "NoMap";
        // Read once, so that the purchase values of one report agree with each other.
        var profile = PurchaseProfile.Read();
        void SendValue(string name, string value) => Send("PrestigeReset", decision, mapKey, name, value);

        SendValue("PlayTime", GetPlayTimeTextRaw());
        SendValue("PlayerLevel", GetPlayerLevelRawText());
        SendValue("TotalPurchasedCount", ClassifyCount(profile.Consumables + profile.NonConsumables).ToString());
        SendValue("ConsumablePurchasedCount", profile.Consumables.ToString());
        SendValue("NonConsumablePurchasedCount", profile.NonConsumables.ToString());
        SendValue("IsVIP", profile.IsVIP.ToString());
        SendValue("IsElite", profile.IsElite.ToString());
        SendValue("Day", ClassifiedDaysSinceOpened().ToString("D2"));
    }
}
