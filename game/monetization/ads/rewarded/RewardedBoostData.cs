namespace Blastrix;

/// <summary>The places that offer a reward for an ad. The names are the keys of the saved cooldowns.</summary>
public enum RewardedPlacementType
{
    LevelEnd = 0, Purchase = 1, Upgrade = 2, ExtraCoins = 3, ExtraBombAndCargo = 4, IAPPanel = 5, FixBlastrix = 6, HiddenRewardCave = 7,
    OpenChest = 8, Other = 9,
}

public enum RewardedBoostCooldownType { ConstantTime = 0, PerPlayerLevel = 1, PerCycle = 2, TimesPerDay = 3 }

/// <summary>The cooldown rule of a placement, and whether it can currently be used.</summary>
public class RewardedBoostData
{
    /// <summary>Shown for boosts that are available again in the next run, since that time is unknown.</summary>
    const float CycleStandBySeconds = 30;

    public RewardedPlacementType PlacementType;
    public RewardedBoostCooldownType CooldownType;
    /// <summary>In seconds.</summary>
    public float ConstantCooldown;
    /// <summary>Seconds by player level.</summary>
    public AnimationCurve CooldownPerPlayerLevel = new();
    public int MaxCountInDay;
    RewardedBoostPersistentData _persistentData = new();
    bool _isRewardedBoostAllowed;

    public event Action<bool>? onRewardedBoostAllowedChanged;

    /// <summary>Set by the ad service during the first tutorial and when the service has been stopped.</summary>
    public bool IsBlockedByRule { get; set; }

    /// <summary>The result of the last <see cref="CalculateIsRewardedBoostAllowed"/>.</summary>
    public bool IsRewardedBoostAllowed
    {
        get => _isRewardedBoostAllowed;
        private set
        {
            if (_isRewardedBoostAllowed == value) return;
            _isRewardedBoostAllowed = value;
            onRewardedBoostAllowedChanged.InvokeSafe(value);
        }
    }

    static int Cycle => GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount;
    static int PlayerLevel => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel;

    /// <summary>For placements with a daily limit.</summary>
    public int UsesLeftToday => Math.Max(0, MaxCountInDay - _persistentData.UsesOn(Clock.LocalTime));

    public void IntroducePersistentData(RewardedBoostPersistentData record) => _persistentData = record;

    public bool CalculateIsRewardedBoostAllowed() =>
        IsRewardedBoostAllowed = !IsBlockedByRule && Allows(_persistentData, Clock.LocalTime, PlayerLevel, Cycle);

    /// <summary>Applies the rule. Depends only on its arguments.</summary>
    public bool Allows(RewardedBoostPersistentData record, DateTime now, int playerLevel, int cycle) => CooldownType switch
    {
        RewardedBoostCooldownType.ConstantTime => ConstantCooldown <= 0 || record.SecondsSinceUse(now) >= ConstantCooldown,
        RewardedBoostCooldownType.PerPlayerLevel => record.SecondsSinceUse(now) > CooldownPerPlayerLevel.Evaluate(playerLevel),
        RewardedBoostCooldownType.PerCycle => record.LastShownCycle < cycle,
        RewardedBoostCooldownType.TimesPerDay => record.UsesOn(now) < MaxCountInDay,
        _ => false,
    };

    /// <summary>Records a use.</summary>
    public void RefreshCooldown()
    {
        if (CooldownType == RewardedBoostCooldownType.PerCycle)
        {
            _persistentData.LastShownCycle = Cycle;
            return;
        }
        var now = Clock.LocalTime;
        if (CooldownType == RewardedBoostCooldownType.TimesPerDay) _persistentData.CountInDay = _persistentData.UsesOn(now) + 1;
        _persistentData.LastRewardedAdsDateTime = now;
    }

    /// <summary>Returns the full cooldown after the last use, in seconds.</summary>
    public float GetMaxCooldown() => CooldownType switch
    {
        RewardedBoostCooldownType.ConstantTime => ConstantCooldown,
        RewardedBoostCooldownType.PerPlayerLevel => CooldownPerPlayerLevel.Evaluate(PlayerLevel),
        RewardedBoostCooldownType.PerCycle => _persistentData.LastShownCycle < Cycle ? 0 : CycleStandBySeconds,
        RewardedBoostCooldownType.TimesPerDay => IsRewardedBoostAllowed ? 0 : _persistentData.SecondsFromUseToMidnight,
        _ => throw new ArgumentOutOfRangeException(nameof(CooldownType), CooldownType, null),
    };

    public float GetRemainingCooldown() => CooldownType == RewardedBoostCooldownType.PerCycle
        ? GetMaxCooldown()
        : (float)Math.Max(0, GetMaxCooldown() - _persistentData.SecondsSinceUse(Clock.LocalTime));
}

/// <summary>The saved record of a placement's last use.</summary>
public class RewardedBoostPersistentData
{
    /// <summary>In local time.</summary>
    public DateTime LastRewardedAdsDateTime = DateTime.MinValue;
    public int LastShownCycle;
    /// <summary>The number of uses on the day of the last one.</summary>
    public int CountInDay;

    public float SecondsFromUseToMidnight => (float)(TimeSpan.FromDays(1) - LastRewardedAdsDateTime.TimeOfDay).TotalSeconds;

    public double SecondsSinceUse(DateTime now) => (now - LastRewardedAdsDateTime.UnlessAhead(now)).TotalSeconds;
    // Also count a later day: the clock has been set back since, and a reward must not be given twice for a day.
    public int UsesOn(DateTime day) => day.Date <= LastRewardedAdsDateTime.UnlessAhead(day).Date ? CountInDay : 0;
}
