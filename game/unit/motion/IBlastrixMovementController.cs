namespace Blastrix;

/// <summary>Decides which module drives the unit, and holds the unit still for whoever asks.</summary>
public interface IBlastrixMovementController
{
    /// <summary>The unit's own crawl.</summary>
    IActor DefaultModule { get; }
    DS_BlastrixMovementModule? ActiveModuleData { get; }
    /// <summary>The old data, the new.</summary>
    event Action<DS_BlastrixMovementModule?, DS_BlastrixMovementModule?> ActiveModuleDataChanged;
    /// <summary>The old module, the new one.</summary>
    event Action<IActor?, IActor?> ActiveModuleChanged;
    /// <summary>The one that drives the unit.</summary>
    IActor? ActiveModule { get; }

    /// <summary>Whether the module drives from now on; otherwise it waits for those before it.</summary>
    bool TryRequestTakeControl(IActor movementModule);
    /// <summary>Withdraws a module; true if it was driving.</summary>
    bool RequestReleaseControl(IActor movementModule);

    /// <summary>Holds the unit until each who asked has lifted his own request. It then moves on as before, unless someone wanted it at rest.</summary>
    void RequestFreezeMovement(string requestID, bool resetVelocity);
    void RequestUnFreezeMovement(string requestID);
    bool IsMovementFrozen { get; }

    float MaxRigidbodySpeed { get; }
    Body? Rigidbody { get; }
}
