namespace Blastrix;

/// <summary>
/// All orders of the local store, oldest first. Its file does not end with ".save", so that backups and new games don't affect it.
/// </summary>
public class StoreLedger
{
    public const string FileName = "Store.ledger";
    const string Key = "Orders";

    public List<LedgerEntry> Entries = [];

    public static StoreLedger Load() => SaveStore.Local.Load(Key, FileName, new StoreLedger()) ?? new();
    public void Save() => SaveStore.Local.Save(Key, FileName, this);
}

/// <summary>An order of a product. Dates are in UTC.</summary>
public class LedgerEntry
{
    public string TransactionId = "";
    public string ProductId = "";
    public DateTime PurchaseDate;
    /// <summary>Only set for subscriptions.</summary>
    public DateTime ExpiryDate;
    public bool Renews;
    public bool IsConfirmed;

    public SubscriptionPeriod[] Periods => ExpiryDate == default ? [] : [new(ProductId, PurchaseDate, ExpiryDate)];
}
