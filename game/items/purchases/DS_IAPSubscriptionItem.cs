namespace Blastrix;

/// <summary>The rewards that can be collected while a subscription is active. Their times follow the local clock.</summary>
public class DS_IAPSubscriptionItem : DataSet
{
    /// <summary>The duration if the order contains no dates.</summary>
    public int ExpectedExpirationDurationInDays = 30;
    public int HourlyRewardDurationInHours = 1;
    public ItemKeyProviderCountPackArray HourlyItems = [];
    public int DailyRewardDurationInDays = 1;
    public ItemKeyProviderCountPackArray DailyItems = [];

    public bool HasHourlyReward => HourlyItems is { Count: > 0 };
    public bool HasDailyReward => DailyItems is { Count: > 0 };

    public bool CanClaimHourlyReward(ISubscriptionSave save) =>
        HasHourlyReward && Clock.LocalTime >= LastOf(save.LastHourlyRewardCollectionDate).AddHours(HourlyRewardDurationInHours);

    /// <summary>The daily reward is available again at midnight, whenever it was last collected.</summary>
    public bool CanClaimDailyReward(ISubscriptionSave save)
    {
        if (!HasDailyReward) return false;
        var now = Clock.LocalTime;
        var last = LastOf(save.LastDailyRewardCollectionDate);
        var next = last.AddDays(DailyRewardDurationInDays).Date;
        Log.Info($"#IAP Subscription Daily Reward Check - LastClaimDay: {last.DayOfYear}, NextClaimDay: {next.DayOfYear}, CurrentDay: {now.DayOfYear}");
        return now > next;
    }

    /// <summary>
    /// After the clock has been set back, there is no reward until it has reached the date of the last one again. That takes at most one
    /// period of the subscription: to move the clock further ahead, the player has to pay for the next period.
    /// </summary>
    DateTime LastOf(DateTime collected) => collected.UnlessAhead(Clock.LocalTime, ExpectedExpirationDurationInDays);
}

/// <summary>The saved state of one subscription.</summary>
public interface ISubscriptionSave
{
    string ItemKey { get; set; }
    bool IsSubscriptionActive { get; set; }
    /// <summary>In UTC, like the end date.</summary>
    DateTime SubscriptionStartDate { get; set; }
    DateTime SubscriptionEndDate { get; set; }
    DateTime LastAnyRewardCollectionDate { get; }
    /// <summary>In local time, like the hourly one.</summary>
    DateTime LastDailyRewardCollectionDate { get; set; }
    DateTime LastHourlyRewardCollectionDate { get; set; }
    /// <summary>Items that the player only has while the subscription lasts, with their counts.</summary>
    IDictionary<string, int> CollectedNonConsumableRewards { get; }
}
