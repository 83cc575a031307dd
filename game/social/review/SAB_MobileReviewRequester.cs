namespace Blastrix;

/// <summary>Answers requests for a review in a store. There is none here, so that it only lets the requester continue.</summary>
public class SAB_MobileReviewRequester : AmbrelApplicationBehaviour
{
    [Authored] AsyncEventField _askForReviewEvent = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _askForReviewEvent.TryRegisterEvent(null, OnRequestAskForReview, "Review");
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _askForReviewEvent.TryUnregisterEvent(null);
    }

    void OnRequestAskForReview(IEventContext? context)
    {
        Log.Info("There is no store for a review.");
        _askForReviewEvent.FinishOperation();
    }
}
