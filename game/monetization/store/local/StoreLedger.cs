namespace Blastrix;

/// <summary>Every order of the local store, oldest first. Its file is no ".save", so backups and a new game leave it alone.</summary>
public class StoreLedger
{
    public const string FileName = "Store.ledger";
    const string Key = "Orders";

    public List<LedgerEntry> Entries = [];

    public static StoreLedger Load() => SaveStore.Local.Load(Key, FileName, new StoreLedger()) ?? new();
    public void Save() => SaveStore.Local.Save(Key, FileName, this);
}

/// <summary>One order of one product. Dates are in UTC.</summary>
public class LedgerEntry
{
    public string TransactionId = "";
    public string ProductId = "";
    public DateTime PurchaseDate;
    /// <summary>Only set for a subscription.</summary>
    public DateTime ExpiryDate;
    public bool Renews;
    public bool IsConfirmed;

    public SubscriptionPeriod[] Periods => ExpiryDate == default ? [] : [new(ProductId, PurchaseDate, ExpiryDate)];
}
