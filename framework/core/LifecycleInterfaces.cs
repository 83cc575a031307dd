namespace Norvane;

/// <summary>Something that is initialized once, whoever asks first.</summary>
public interface IInitializedBehaviour
{
    void InitializeIfNot();
}

public interface IRunningBehaviour
{
    void BeginIfNot();
    void StopIfNot();
}

/// <summary>Something whose run ends once, finished or cancelled.</summary>
public interface IFinishableBehaviour
{
    bool IsFinishedOrCancelled { get; }
    void CheckoutFinished(string eventID);
    void CheckoutCancelled(string eventID);
    /// <summary>Asks listeners to cancel, then cancels.</summary>
    void ForceCancel(string requestID);
}

/// <summary>An object that others initialize with what it works on.</summary>
public interface IInitializedNorvaneObject<in T>
{
    bool IsInitialized { get; set; }
    void Initialize(T with);
}
