namespace Norvane;

/// <summary>Something that is initialized once, by the first caller that needs it.</summary>
public interface IInitializedBehaviour
{
    void InitializeIfNot();
}

public interface IRunningBehaviour
{
    void BeginIfNot();
    void StopIfNot();
}

/// <summary>Something whose run ends exactly once, by finishing or by being cancelled.</summary>
public interface IFinishableBehaviour
{
    bool IsFinishedOrCancelled { get; }
    void CheckoutFinished(string eventID);
    void CheckoutCancelled(string eventID);
    /// <summary>Raises the cancel request, then cancels.</summary>
    void ForceCancel(string requestID);
}

/// <summary>An object that is initialized with an argument.</summary>
public interface IInitializedNorvaneObject<in T>
{
    bool IsInitialized { get; set; }
    void Initialize(T with);
}
