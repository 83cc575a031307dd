namespace Blastrix;

/// <summary>Runes as prizes. Several places have the same ones, and a second copy would be useless.</summary>
public static class RunePrizes
{
    public const int TicketsInstead = 3;

    /// <summary>Returns the prize, or tickets if it is a rune that the player already has.</summary>
    public static ItemKeyProviderCountPack OrTickets(this ItemKeyProviderCountPack prize) =>
        prize.ItemKey.TryGetDataSet<DS_RuneItem>(out _) && prize.ItemKey.GetDataSet<DS_LockedItem>().IsUnlocked
            ? new(DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey, TicketsInstead)
            : prize;
}
