/*
 * Decides which timed offer the player may see now, and keeps the times from which this is
 * derived. A running offer comes first; otherwise the pause between offers must be over, and a
 * search in rotation order takes the first available one. Querying changes nothing: an offer's
 * time starts only when the caller reports it with MarkOfferShown. End and remaining time are
 * computed from the saved start on each call.
 */
namespace Blastrix;

public interface ITimedOfferGlobalService
{
    TimedOfferData? GetCurrentAvailableOffer();
    bool IsAnyOfferAvailable();
    bool IsTimedOfferAvailable(TimedOfferData offer);
    bool IsOfferPurchased(TimedOfferData offer);
    /// <summary>Starts the offer's time, unless the offer is already active.</summary>
    void MarkOfferShown(TimedOfferData offer);
    /// <summary>Returns the full duration for an offer that was never shown, and zero for one that has ended.</summary>
    TimeSpan GetOfferRemainingTime(TimedOfferData offer);
}

/// <summary>Selects the current one of the timed offers.</summary>
public class APS_TimedOfferGlobal : ApplicationMonoService<ITimedOfferGlobalService>, ITimedOfferGlobalService
{
    DS_PlayerExpGlobalPersistent _playerExp = null!;
    DS_TimedOfferGlobal _global = null!;
    DS_TimedOfferGlobalPersistent _saved = null!;
    IInventory _inventory = null!;

    protected override ITimedOfferGlobalService Service => this;

    static DateTime Now => Clock.LocalTime;

    public override void OnServiceBegin()
    {
        _playerExp = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _global = DS_TimedOfferGlobal.GlobalSingle;
        _saved = GlobalDataSets.GetDataSet<DS_TimedOfferGlobalPersistent>();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
    }

    public override void OnServiceStop() { }

    public TimedOfferData? GetCurrentAvailableOffer()
    {
        var level = _playerExp.PlayerLevel;
        if (!BlastrixFeatureUnlockLevels.IsTimedOffersUnlocked(level))
        {
            Log.Info("[TimedOffer] No offer: feature not unlocked yet (player level: " + level + ")");
            return null;
        }
        var offers = _global.TimedOffers;
        // Checked before the global pause, since the start of this very offer began that pause and
        // would otherwise hide it.
        if (offers.FirstOrDefault(offer => IsOpenTo(offer, level) && IsActive(offer)) is { } active) return active;

        var pause = (Now - _saved.LastAnyOfferShownTime.UnlessAhead(Now)).TotalMinutes;
        if (pause < _global.MinimumMinutesBetweenAnyOffer)
        {
            Log.Info($"[TimedOffer] No offer: global cooldown active ({pause:F1} / {_global.MinimumMinutesBetweenAnyOffer} min elapsed)");
            return null;
        }
        // Starts at the saved index and wraps around: with 3 offers and index 1 it tries 1, 2, 0.
        // The initial -1 counts as 0. With no offers the loop does not run, so there is no
        // division by zero.
        for (var i = 0; i < offers.Length; i++)
            if (offers[(Math.Max(_saved.LastShownOfferIndex, 0) + i) % offers.Length] is var next && IsTimedOfferAvailable(next))
                return next;
        Log.Info("[TimedOffer] No offer: no offer passed availability checks.");
        return null;
    }

    public bool IsAnyOfferAvailable() => GetCurrentAvailableOffer() is not null;

    public bool IsTimedOfferAvailable(TimedOfferData offer)
    {
        if (!IsOpenTo(offer, _playerExp.PlayerLevel) || _saved.GetPersistentData(offer) is null) return false;
        // Open if never shown, still running, or ended long enough ago. With a duration of 1 day
        // and a span of 2, an offer started on Monday at noon ends on Tuesday at noon and is
        // available again from Thursday at noon.
        return EndOf(offer) is not { } end || Now < end || (Now - end).TotalDays >= _global.MinimumDaySpanBetweenSameOffer;
    }

    public bool IsOfferPurchased(TimedOfferData offer) => _inventory.GetItemCount(offer.TimedOfferIAPKey) > 0;

    public void MarkOfferShown(TimedOfferData offer)
    {
        // A running offer keeps its start time, so showing its button again does not extend it.
        if (_saved.GetPersistentData(offer) is { } data && !IsActive(offer))
        {
            data.LastShownTime = _saved.LastAnyOfferShownTime = Now;
            // Moves one step per start, whichever offer was started; the first start turns -1 into
            // 0.
            _saved.LastShownOfferIndex = (_saved.LastShownOfferIndex + 1) % _global.TimedOffers.Length;
        }
        _saved.SaveData(null);
    }

    public TimeSpan GetOfferRemainingTime(TimedOfferData offer)
    {
        // For a duration of 1 day and a start at 10:00, this gives 18 hours at 16:00 on the same
        // day.
        if (EndOf(offer) is not { } end) return TimeSpan.FromDays(offer.OfferLastDurationInDays);
        return end > Now ? end - Now : TimeSpan.Zero;
    }

    bool IsOpenTo(TimedOfferData offer, int level) => !IsOfferPurchased(offer) && level >= offer.UnlockedPlayerLevel;
    /// <summary>
    /// Comparing with null yields false, so an offer that was never shown is not active.
    /// </summary>
    bool IsActive(TimedOfferData offer) => Now < EndOf(offer);

    /// <summary>Returns null if the offer was never shown.</summary>
    DateTime? EndOf(TimedOfferData offer)
    {
        var shown = _saved.GetPersistentData(offer)?.LastShownTime.UnlessAhead(Now) ?? DateTime.MinValue;
        return shown == DateTime.MinValue ? null : shown.AddDays(offer.OfferLastDurationInDays);
    }
}
