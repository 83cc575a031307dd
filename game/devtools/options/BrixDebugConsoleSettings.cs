namespace Blastrix;

/// <summary>The game's developer options. They read and write the live game, also while it runs.</summary>
public class BrixDebugConsoleSettings
{
    [Authored] DSGetter<DS_MapLoad> _mapLoad = DSGetter<DS_MapLoad>.SingleGlobal();
    [Authored] DSGetter<DS_PlayerLogic> _playerLogic = DSGetter<DS_PlayerLogic>.SingleGlobal();
    [Authored] DSVarGetter<bool> _spinEnabled = DSVarGetter<bool>.SingleGlobal();
    [Authored] DSVarGetter<bool> _iapCoinNewSystem = DSVarGetter<bool>.SingleGlobal();
    [Authored] EventField<CloudDataSyncRequest> _cloudSyncRequest = new();
    [Authored] ItemKeyProvider _basePlanetKey;
    /// <summary>The ID of the chamber with the skeletons, on the base planet.</summary>
    [Authored] string _skeletonFightArea = "SkeletonFightArea-01";
    [Authored] ItemKeyProvider _bronzeCardBox;
    [Authored] ItemKeyProvider _silverCardBox;
    [Authored] ItemKeyProvider _goldenCardBox;
    [Authored] ItemKeyProvider _goldenCardBoxKey;
    [Authored] ItemKeyProvider _infiniteEnergyBoostKey;
    [Authored] ItemKeyProvider _infiniteCargoBoostKey;
    [Authored] ItemKeyProvider _marsMap;

    static DS_ItemBoxGlobalPersistent Boxes => DS_ItemBoxGlobalPersistent.GlobalSingle;
    static DS_BlastrixGARemoteConfig Tuning => DS_BlastrixGARemoteConfig.GlobalSingle;
    static DS_PlayerExpGlobalPersistent Experience => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
    static DS_PrestigeGlobalPersistent Prestige => GlobalDataSets.GetDataSet<DS_PrestigeGlobalPersistent>();
    static DS_EnvironmentGlobalPersistent Environment => DS_EnvironmentGlobalPersistent.GlobalSingle;
    static DS_SpinEventGlobal Fair => DS_SpinEventGlobal.GlobalSingle;
    static DS_SpinEventGlobalPersistent FairProgress => DS_SpinEventGlobalPersistent.GlobalSingle;
    static DS_PlayerAbilityLogic Abilities => DS_PlayerAbilityLogic.GlobalSingle;

    [DebugGroup("Counts")]
    public int CoinCount
    {
        get => CountOf(DS_BlastrixCurrencyProvider.CoinKey);
        set => SetCount(DS_BlastrixCurrencyProvider.CoinKey, value);
    }

    public int JokerFuelCount
    {
        get => CountOf(DS_BlastrixCurrencyProvider.JokerFuelCellKey);
        set => SetCount(DS_BlastrixCurrencyProvider.JokerFuelCellKey, value);
    }

    public int RVTicketCount
    {
        get => CountOf(DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey);
        set => SetCount(DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey, value);
    }

    public int DefaultBombCurrencyCount
    {
        get => CountOf(DS_BlastrixCurrencyProvider.DefaultBombKey);
        set => SetCount(DS_BlastrixCurrencyProvider.DefaultBombKey, value);
    }

    public int UpgradeGearCount
    {
        get => CountOf(DS_BlastrixCurrencyProvider.UpgradeGearKey);
        set => SetCount(DS_BlastrixCurrencyProvider.UpgradeGearKey, value);
    }

    public int BronzeCardBoxCount { get => CountOf(_bronzeCardBox); set => SetCount(_bronzeCardBox, value, saves: true); }

    public int SilverCardBoxCount
    {
        get => CountOf(_silverCardBox);
        set
        {
            var (added, hours) = (value - SilverCardBoxCount, _silverCardBox.GetDataSet<DS_ItemBox>().TimedLockDurationInHours);
            if (added > 0)
            {
                DefaultPlayerInventory.AddItem(_silverCardBox, added, true);
                for (var i = 0; i < added; i++) Boxes.AddItemBoxOpenTime(_silverCardBox, Clock.LocalTime.AddHours(hours));
                Boxes.SaveData(null);
            }
            else if (added < 0)
            {
                DefaultPlayerInventory.RemoveItem(_silverCardBox, -added, true);
                for (var i = 0; i < -added; i++) Boxes.RemoveTimedItemBoxOpenTime(_silverCardBox);
            }
        }
    }

    public int GoldCardBoxCount { get => CountOf(_goldenCardBox); set => SetCount(_goldenCardBox, value, saves: true); }
    public int GoldCardBoxKeyCount { get => CountOf(_goldenCardBoxKey); set => SetCount(_goldenCardBoxKey, value, saves: true); }

    public void ShiftSilverCardBoxOpenTime5Hours()
    {
        if (!Boxes.TimedItemBoxOpenTimes.TryGetValue(_silverCardBox.MinimizedKey, out var times)) return;
        for (var i = 0; i < times.Count; i++) times[i] = times[i].AddHours(-5);
    }

    [DebugGroup("Spin event")]
    public int SpinTicketCount { get => CountOf(Fair.SpinEventTicketItemKey); set => SetCount(Fair.SpinEventTicketItemKey, value); }
    public int TotalSpinCount
    {
        get => FairProgress.SpinEventTotalSpinCount.Value;
        set => FairProgress.SpinEventTotalSpinCount.Value = value;
    }

    public bool SpinIntroShown { get => FairProgress.HasSeenSpinEventIntro.Value; set => FairProgress.HasSeenSpinEventIntro.Value = value; }

    public int SpinRemainingDayCount
    {
        get => (int)Math.Ceiling((FairProgress.SpinEventEnabledTime.Value.AddDays(Fair.EventDurationInDays) - Clock.LocalTime).TotalDays);
        set => FairProgress.SpinEventEnabledTime.Value = Clock.LocalTime.AddDays(value - Fair.EventDurationInDays);
    }

    [DebugGroup("Player")]
    public int ExpToAdd { get; set; }
    public void AddExp() => GlobalServices.GetService<IPlayerExpService>().AddExp(ExpToAdd);
    public int PlayerLevel { get => Experience.PlayerLevel; set => Experience.PlayerLevel = value; }
    public int PowerUpgradeLevel { get => LevelOf(BlastrixAttributeType.Power); set => SetLevel(BlastrixAttributeType.Power, value); }

    public int CountMultiplierUpgradeLevel
    {
        get => LevelOf(BlastrixAttributeType.CountMultiplier);
        set => SetLevel(BlastrixAttributeType.CountMultiplier, value);
    }

    public int CargoUpgradeLevel { get => LevelOf(BlastrixAttributeType.Cargo); set => SetLevel(BlastrixAttributeType.Cargo, value); }
    public bool InfiniteEnergyBoost
    {
        get => CountOf(_infiniteEnergyBoostKey) > 0;
        set => SetCount(_infiniteEnergyBoostKey, value ? 1 : 0);
    }

    public bool InfiniteCargoBoost { get => CountOf(_infiniteCargoBoostKey) > 0; set => SetCount(_infiniteCargoBoostKey, value ? 1 : 0); }

    [DebugGroup("Remote values")]
    public bool SpinEnabled { get => _spinEnabled.Get(null)!.Value; set => _spinEnabled.Get(null)!.Value = value; }
    public bool IAPCoinNewSystem { get => _iapCoinNewSystem.Get(null)!.Value; set => _iapCoinNewSystem.Get(null)!.Value = value; }
    public int DefaultBombScreenShake { get => Tuning.DefaultBombScreenShake; set => Tuning.DefaultBombScreenShake = value; }
    public PlayerAutoExplodeSwitchOrderType AutoExplodeSwitchOrder
    {
        get => Tuning.AutoExplodeSwitchOrder;
        set => Tuning.AutoExplodeSwitchOrder = value;
    }

    public float AutoExplodeMultiplier
    {
        get => Tuning.ClimbBoostMultiplier.AutoExplodeMultiplier;
        set => Tuning.ClimbBoostMultiplier.AutoExplodeMultiplier = value;
    }

    public float RapidTapMaxMultiplier
    {
        get => Tuning.ClimbBoostMultiplier.RapidTapMaxMultiplier;
        set => Tuning.ClimbBoostMultiplier.RapidTapMaxMultiplier = value;
    }

    public float RapidTapIncrement
    {
        get => Tuning.ClimbBoostMultiplier.RapidTapIncrement;
        set => Tuning.ClimbBoostMultiplier.RapidTapIncrement = value;
    }

    public float RapidTapThreshold
    {
        get => Tuning.ClimbBoostMultiplier.RapidTapThreshold;
        set => Tuning.ClimbBoostMultiplier.RapidTapThreshold = value;
    }

    public float BaseTapMultiplier
    {
        get => Tuning.ClimbBoostMultiplier.BaseTapMultiplier;
        set => Tuning.ClimbBoostMultiplier.BaseTapMultiplier = value;
    }

    public RewardedVideoABType RewardedVideoType
    {
        get => DS_BlastrixAds.GlobalSingle.RewardedVideoType;
        set => DS_BlastrixAds.GlobalSingle.RewardedVideoType = value;
    }

    [DebugGroup("Notifications and cloud")]
    public void AddNotification10Minutes() => AddNotification(10);
    public void AddNotification5Minutes() => AddNotification(5);
    public void UploadNecessaryData() => Sync(new() { UploadDatabaseIfNeeded = true, UploadSaveFiles = true });
    public void UploadAllData() => Sync(new() { UploadAllDatabaseData = true, UploadSaveFiles = true });
    public void MarkDataToBeUploaded() => DS_GameCloudSyncPersistent.GlobalSingle.RequestUpload("DebugConsole");
    public void DownloadNecessaryData() => Sync(new() { DownloadDatabaseIfNeeded = true, DownloadSaveFiles = true });
    public void DownloadAllData() => Sync(new() { DownloadAllDatabaseData = true, DownloadSaveFiles = true });
    public void DownloadSaveFilesOnly() => Sync(new() { DownloadSaveFiles = true });

    public string UploadLogs()
    {
        var logs = GlobalServices.GetService<IPlayerLogCloudSyncService>();
        var canUpload = logs.CanUploadLogs();
        logs.UploadLogs(null).Forget();
        return canUpload ? "Uploading" : "Cannot upload now";
    }

    [DebugGroup("World")]
    public bool SkeletonFightCompleted
    {
        get => Environment.IsAttackLayerCompleted(SkeletonFight);
        set
        {
            if (value) Environment.AddCompletedAttackLayer(SkeletonFight);
            else
            {
                Environment.CompletedAttackLayers.Remove(SkeletonFight);
                Environment.SaveData(null);
            }
        }
    }

    public void MaximizeAllBombUpgrades()
    {
        foreach (var item in _playerLogic.GetDataSet(null)!.ArmoryItems.KeyDictionary.Values)
            if (item.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrade))
                DefaultPlayerInventory.Data.SetItemCount(upgrade.UpgradeKey, upgrade.MaxUpgradeLevel, false);
        DefaultPlayerInventory.SaveData();
    }

    public string Add10BombsForEach()
    {
        var bombs = _playerLogic.GetDataSet(null)!.ArmoryItems.KeyDictionary.Values.ToArray();
        var unlocked = bombs.Where(item => !item.TryGetDataSet<DS_LockedItem>(out var locked) || locked.IsUnlocked).ToArray();
        foreach (var item in unlocked) item.AddToDefaultInventory(10);
        DefaultPlayerInventory.SaveData();
        return $"{unlocked.Length} of {bombs.Length} kinds are unlocked";
    }

    public bool PrestigeResetUnlocked
    {
        get => GlobalServices.TryGetService<IPrestigeResetService>(out var prestige) && prestige.PrestigeAvailable;
        set => Prestige.PrestigeResetForcedToUnlock = value;
    }

    public void ClearPrestigeResetTimer()
    {
        if (!GlobalServices.TryGetService<IPrestigeResetService>(out var prestige) || _mapLoad.GetDataSet(null)!.ActiveMap is not { } map
            || prestige.PrestigeResetReady) return;
        Prestige.SetLastPrestigeTime(map, DateTime.MinValue);
        Prestige.SaveData(null);
    }

    public bool RegularSonarUnlocked { get => IsUnlocked(Abilities.SonarAbility!); set => Unlock(Abilities.SonarAbility!, value); }
    public float TimeBetweenAutoFire
    {
        get => State_PlayerFireRequester.TimeBetweenAutoFire;
        set => State_PlayerFireRequester.TimeBetweenAutoFire = value;
    }

    public bool MarsMapUnlocked { get => IsUnlocked(_marsMap); set => Unlock(_marsMap, value); }
    public bool MagnetAbilityUnlocked { get => IsUnlocked(Abilities.MagnetAbility!); set => Unlock(Abilities.MagnetAbility!, value); }

    string SkeletonFight => DS_EnvironmentGlobalPersistent.GetActorUniqueID(_basePlanetKey, _skeletonFightArea);

    static int CountOf(ItemKeyProvider item) => DefaultPlayerInventory.GetItemCount(item);
    static void SetCount(ItemKeyProvider item, int count, bool saves = false) => DefaultPlayerInventory.SetItemCount(item, count, saves);

    static int LevelOf(BlastrixAttributeType type) => CountOf(DS_BlastrixAttributes.GlobalSingle.GetAttribute(type)!);
    static void SetLevel(BlastrixAttributeType type, int level) => SetCount(DS_BlastrixAttributes.GlobalSingle.GetAttribute(type)!, level);

    static bool IsUnlocked(ItemKeyProvider item) => item.GetDataSet<DS_LockedItem>().IsUnlocked;

    static void Unlock(ItemKeyProvider item, bool isWanted)
    {
        if (isWanted && item.GetDataSet<DS_LockedItem>() is { IsUnlocked: false } locked) locked.Lock!.Unlock();
    }

    void Sync(CloudDataSyncRequest request) => _cloudSyncRequest.Raise(null, request);

    static void AddNotification(int minutes) =>
        GlobalDataSets.GetDataSet<DS_Notification>().RequestNotificationEvent.Raise(null, new(0, false), new([new()
        {
            Date = Clock.LocalTime.AddMinutes(minutes),
            Title = $"Notification {minutes} Minutes",
            Body = $"This is a notification that will be shown after {minutes} minutes",
        }]));
}
