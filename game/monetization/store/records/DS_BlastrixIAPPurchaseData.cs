namespace Blastrix;

/// <summary>
/// The player's purchases. <see cref="SAB_SendIAPPurchaseDetailsToFirebase"/> writes each one to a separate field in the cloud.
/// </summary>
public class DS_BlastrixIAPPurchaseData : DS_CloudDatabaseSynced<DS_BlastrixIAPPurchaseData>
{
    /// <summary>By transaction ID.</summary>
    public Dictionary<string, BlastrixPurchaseData> Purchases = [];

    public event Action<string, BlastrixPurchaseData>? onPurchaseDataAdded;

    public override string TableName => "IAPPurchases";

    public void AddPurchaseData(BlastrixPurchaseData data)
    {
        if (string.IsNullOrEmpty(data.TransactionID))
        {
            Log.Error("Transaction ID is null or empty. Cannot add purchase data.");
            return;
        }
        Purchases[data.TransactionID] = data;
        Keep();
        onPurchaseDataAdded?.Invoke(data.TransactionID, data);
    }

    public override void OnVariablesFetched(Dictionary<string, object?> dataBody)
    {
        base.OnVariablesFetched(dataBody);
        foreach (var (transaction, value) in dataBody)
            if (value is Dictionary<string, object?> map) (Purchases[transaction] = new()).ParseDictionary(map);
        Keep();
    }

    void Keep()
    {
        DeclareLocalDataIsUpdated();
        SaveData(null);
    }
}
