using System.Globalization;

namespace Blastrix;

/// <summary>Base class for behaviours that write purchases directly to the player's cloud documents.</summary>
public abstract class PurchaseSender : AmbrelApplicationBehaviour
{
    protected static IFirebaseFireStoreService Documents => GlobalServices.GetService<IFirebaseFireStoreService>();

    protected static bool CanSend =>
        GlobalServices.TryGetService<IFirebaseFireStoreService>(out var documents) && documents.IsReady
        && GlobalServices.TryGetService<IAuthenticationService>(out var login) && login.IsSignedIn;
}

/// <summary>Writes each purchase to the cloud. Purchases that were made while signed out are written after the next sign-in.</summary>
public class SAB_SendIAPPurchaseDetailsToFirebase : PurchaseSender
{
    DS_BlastrixIAPPurchaseData? _purchaseData;
    IAuthenticationService? _login;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _purchaseData = DS_BlastrixIAPPurchaseData.GlobalSingle;
        _purchaseData.onPurchaseDataAdded += OnPurchaseCompleted;
        _login = GlobalServices.GetService<IAuthenticationService>();
        _login.OnSigningInEnded += OnSigningInEnded;
        SendMissing().Forget(this);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _purchaseData?.onPurchaseDataAdded -= OnPurchaseCompleted;
        _login?.OnSigningInEnded -= OnSigningInEnded;
    }

    void OnSigningInEnded(SignInResult result)
    {
        if (result.IsSuccess) SendMissing().Forget(this);
    }

    async Task SendMissing()
    {
        var purchases = _purchaseData!.Purchases;
        if (purchases.Count == 0 || !CanSend) return;
        var known = await Documents.GetDocument(_purchaseData.TableName);
        if (!known.IsSucceed) return;
        foreach (var (transaction, purchase) in purchases.Where(purchase => !known.Data!.ContainsKey(purchase.Key)).ToArray())
            OnPurchaseCompleted(transaction, purchase);
    }

    void OnPurchaseCompleted(string transactionId, BlastrixPurchaseData purchase)
    {
        if (!CanSend) return;
        Log.Info("#CLOUD - Firebase : Sending IAP purchase details to Firestore.");
        Documents.SetDocument(_purchaseData!.TableName, new() { [transactionId] = purchase.ToCloud() }, OnUploaded).Forget(this);
    }

    void OnUploaded(DatabaseDataUploadedResponse response)
    {
        if (response.IsSucceeded) _purchaseData!.DeclareCloudDataIsUpdated();
    }
}

/// <summary>Records each collected subscription reward in the cloud.</summary>
public class SAB_SendSubscriptionCollectDetailsToFirebase : PurchaseSender
{
    const string TableName = "SubscriptionCollect";

    IAPControlService? _iapControl;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _iapControl = GlobalServices.GetService<IAPControlService>();
        _iapControl.OnSubscriptionRewardsCollected += OnSubscriptionCollected;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _iapControl?.OnSubscriptionRewardsCollected -= OnSubscriptionCollected;
    }

    void OnSubscriptionCollected(string subscriptionItemKey, ItemKeyProviderCountPackArray items)
    {
        if (!CanSend || _iapControl!.GetSubscriptionSave(subscriptionItemKey) is not { } save) return;
        Log.Info("#CLOUD - Firebase : Sending IAP subscription collect details to Firestore.");
        var (utc, local) = (Clock.UtcTime, Clock.LocalTime);
        Dictionary<string, object?> collected = new()
        {
            ["Key"] = subscriptionItemKey,
            ["DateUTC"] = DateTime.SpecifyKind(utc, DateTimeKind.Utc).ToString("O", CultureInfo.InvariantCulture),
            ["DateLocal"] = DateTime.SpecifyKind(local, DateTimeKind.Local).ToString("O", CultureInfo.InvariantCulture),
            ["CollectedDay"] = (utc.Date - save.SubscriptionStartDate).Days + 1,
        };
        Documents.SetDocument(TableName, new() { [Guid.NewGuid().ToString()] = collected }).Forget(this);
    }
}
