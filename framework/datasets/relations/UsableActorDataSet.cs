namespace Norvane;

/// <summary>
/// Lets other actors start and control this one. It exposes the actor's user, whether its run is over, and ways to end it.
/// </summary>
public class UsableActorDataSet : DataSet
{
    [Authored] bool _setParentToUser = true;

    public IActor? User { get => Actor!.UserActor; set => Actor!.UserActor = value; }
    /// <summary>Whether the actor, once started, becomes a child of its user.</summary>
    public bool SetParentToUser { get => _setParentToUser; set => _setParentToUser = value; }
    public bool IsFinishedOrCancelled => Actor!.IsFinishedOrCancelled;

    public void CheckoutFinished(string eventID) => Actor!.CheckoutFinished(eventID);
    public void CheckoutCancelled(string eventID) => Actor!.CheckoutCancelled(eventID);
    public void ForceCancel(string requestID) => Actor!.ForceCancel(requestID);

    public event Action<UsableActorEventArgs> onActorFinished
    {
        add => Actor!.onActorFinished += value;
        remove => Actor!.onActorFinished -= value;
    }

    public event Action<UsableActorEventArgs> onActorCancelled
    {
        add => Actor!.onActorCancelled += value;
        remove => Actor!.onActorCancelled -= value;
    }

    public event Action<UsableActorEventArgs> onActorCancelOrFinish
    {
        add => Actor!.onActorCancelOrFinish += value;
        remove => Actor!.onActorCancelOrFinish -= value;
    }
    public event Action<IActor> onStatusChanged
    {
        add => Actor!.onFinishStateChanged += value;
        remove => Actor!.onFinishStateChanged -= value;
    }

    public event Action<UsableActorRequestArgs> requestCancel
    {
        add => Actor!.requestCancel += value;
        remove => Actor!.requestCancel -= value;
    }
}
