/*
 * Gives the analytics states their common data, rounding and text formats. OnGetData resolves the
 * analytics actor first and then the data sets it refers to, and the properties read from them, so
 * they can be used only afterwards. Send chooses the sender's overload by the number of parts. The
 * Classify methods place numbers into coarse groups, and the text methods pad them with zeros so
 * that they sort in order as text.
 */
namespace Blastrix;

/// <summary>
/// Base class for the states of the analytics actor, which turn what happens in the game into design events. Numbers are rounded, so that
/// there are only a few different events of each kind.
/// </summary>
public abstract class HandleAnalyticEventsBaseState : MonoStateComponent
{
    [Authored] DSGetter<DS_BrixAnalyticsActor> _analyticsActor = DSGetter<DS_BrixAnalyticsActor>.SingleGlobal();
    IBlastrixGAEventSender? _gaEventSender;

    protected DSGetter<DS_MapLoad> _mapLoad => _analyticsActor.Required.MapLoad;
    protected DSGetter<ICoreApplicationPersistentDataSet> _applicationPersistent => _analyticsActor.Required.ApplicationPersistent;
    protected int _persistentAttemptCount => _analyticsActor.Required.PersistentAttemptCount;
    protected ItemKeyProvider _coin => _analyticsActor.Required.Coin;
    protected ItemKeyProvider PowerUpgradeKey => BRIXPlayerHelper_Upgrade.PowerKey;
    protected ItemKeyProvider CargoUpgradeKey => BRIXPlayerHelper_Upgrade.CargoKey;
    /// <summary>
    /// Distance from height zero in whole units, above or below: a height of -12.6 gives 13.
    /// </summary>
    protected int Depth => (int)MathF.Round(MathF.Abs(BRIXPlayerHelper_Blastrix.MovementTransform.Position.Y));
    /// <summary>
    /// Looked up at the first use and then kept for the life of the state.
    /// </summary>
    protected IBlastrixGAEventSender GAEventSender => _gaEventSender ??= GlobalServices.GetService<IBlastrixGAEventSender>();
    protected int PlayerLevel => _analyticsActor.Required.PlayerLevel;
    protected double PlayDuration => _applicationPersistent.Required.ApplicationPlayDuration;
    protected int DaysSinceFirstPlay => (Clock.LocalTime - _applicationPersistent.Required.FirstTimeLaunchTime).Days;
    protected int SessionCount => _applicationPersistent.Required.ApplicationOpenCount;

    protected override void OnGetData()
    {
        base.OnGetData();
        // The order matters, because the other two getters are members of this data set.
        var data = _analyticsActor.GetDataSet(Actor)!;
        data.MapLoad.GetDataSet(Actor);
        data.ApplicationPersistent.GetDataSet(Actor);
    }

    /// <summary>Sends an event of two to five parts.</summary>
    protected void Send(params ReadOnlySpan<string> parts)
    {
        // The sender has one overload per length, so the parts are taken out by count; fewer than
        // two or more than five throw.
        switch (parts)
        {
            case [var a, var b]: GAEventSender.SendSpecialEvent(a, b, false); break;
            case [var a, var b, var c]: GAEventSender.SendSpecialEvent(a, b, c, false); break;
            case [var a, var b, var c, var d]: GAEventSender.SendSpecialEvent(a, b, c, d, false); break;
            case [var a, var b, var c, var d, var e]: GAEventSender.SendSpecialEvent(a, b, c, d, e); break;
            default: throw new ArgumentException($"An event cannot have {parts.Length} parts.");
        }
    }

    protected int ClassifyCount(int count) => Norvane.GAEventSender.ClassifyCount(count);
    protected int ClassifyPlayTime(double seconds) => Norvane.GAEventSender.ClassifyPlayTime(seconds);

    /// <summary>
    /// Exact up to 10, then rounded to the nearest step, which grows with the level: 23 gives 25,
    /// 64 gives 60 and 113 gives 125. Zero and negative levels give 0.
    /// </summary>
    protected int ClassifyUpgradeLevel(int count) => count switch
    {
        < 1 => 0,
        <= 10 => count,
        <= 50 => RoundTo(5, count),
        <= 100 => RoundTo(10, count),
        _ => RoundTo(25, count),
    };

    protected int GetClassifiedPlayTime() => ClassifyPlayTime(PlayDuration);
    protected int ClassifiedSessionCount() => ClassifyCount(SessionCount);

    /// <summary>
    /// Exact for the first week, then the upper end of the group: 8 days give 14, 31 give 60, and
    /// more than a year gives 999. A clock set back before the first launch gives 0.
    /// </summary>
    protected int ClassifiedDaysSinceOpened() => DaysSinceFirstPlay switch
    {
        < 1 => 0,
        <= 7 and var days => days,
        <= 14 => 14,
        <= 30 => 30,
        <= 60 => 60,
        <= 90 => 90,
        <= 180 => 180,
        <= 365 => 365,
        _ => 999,
    };

    protected int GetItemCount(ItemKeyProvider key) => ClassifyCount(key.GetCountInDefaultInventory());
    /// <summary>
    /// The padding is a minimum width, so 7 becomes "007" and 1000 stays "1000".
    /// </summary>
    protected string GetItemCountString(ItemKeyProvider key) => GetItemCount(key).ToString("D3");
    protected string GetItemCountStringD4(ItemKeyProvider key) => GetItemCount(key).ToString("D4");
    protected string GetCoinText() => "Coin_" + GetItemCountStringD4(_coin);

    protected int GetClassifiedAttemptCount() => ClassifyCount(_persistentAttemptCount);
    protected string GetAttemptCountText() => "Attempt_" + GetAttemptCountRawText();
    protected string GetAttemptCountRawText() => GetClassifiedAttemptCount().ToString("D3");

    /// <summary>
    /// Rounds down, unlike the upgrade levels, so a level is not reported before it is reached: 17
    /// gives 15, 29 gives 25 and 47 gives 40.
    /// </summary>
    protected int GetClassifiedPlayerLevel() => PlayerLevel switch
    {
        < 10 and var level => level,
        < 30 and var level => level / 5 * 5,
        var level => level / 10 * 10,
    };

    protected string GetPlayerLevelRawText() => GetClassifiedPlayerLevel().ToString("D2");
    protected string GetPlayTimeTextRaw() => GetClassifiedPlayTime().ToString("D6");

    /// <summary>
    /// "Map_Cave" gives "Cave", and "NoMap" stands for having no active map.
    /// </summary>
    protected string GetMapText() => _mapLoad.Required.ActiveMap?.MinimizedKey.Replace("Map_", "") ?? "NoMap";

    /// <summary>
    /// The key is a list such as "a=ore,b=gold,c=1", which gives "ore_gold". Each of the first two
    /// keywords needs an equals sign, or the split has no second piece and the call throws.
    /// </summary>
    protected string GetItemKeyStr(ItemKeyProvider key) => GetItemKeyStr(key.Key);

    /// <summary>Joins the values of the first two keywords of an item's key.</summary>
    protected string GetItemKeyStr(string key) => string.Join('_', key.Split(',').Take(2).Select(keyword => keyword.Split('=')[1]));

    /// <summary>
    /// Divides as float, because a division of integers would cut off the rest before rounding.
    /// Exact halves go to the even multiple: in steps of 10, 65 gives 60 and 75 gives 80.
    /// </summary>
    static int RoundTo(int step, int level) => (int)MathF.Round((float)level / step) * step;
}
