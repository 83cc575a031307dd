namespace Blastrix;

/// <summary>Decides which module controls the unit, and freezes the unit on request.</summary>
public interface IBlastrixMovementController
{
    /// <summary>The unit's own crawl.</summary>
    IActor DefaultModule { get; }
    DS_BlastrixMovementModule? ActiveModuleData { get; }
    /// <summary>Arguments: old data, new data.</summary>
    event Action<DS_BlastrixMovementModule?, DS_BlastrixMovementModule?> ActiveModuleDataChanged;
    /// <summary>Arguments: old module, new module.</summary>
    event Action<IActor?, IActor?> ActiveModuleChanged;
    /// <summary>The module that controls the unit.</summary>
    IActor? ActiveModule { get; }

    /// <summary>Returns true if the module has control now; otherwise it waits for those with a higher priority.</summary>
    bool TryRequestTakeControl(IActor movementModule);
    /// <summary>Removes a module. Returns true if it had control.</summary>
    bool RequestReleaseControl(IActor movementModule);

    /// <summary>
    /// Freezes the unit until every requester has released it. Afterwards it continues with its old velocity, unless one of them has reset
    /// it.
    /// </summary>
    void RequestFreezeMovement(string requestID, bool resetVelocity);
    void RequestUnFreezeMovement(string requestID);
    bool IsMovementFrozen { get; }

    float MaxRigidbodySpeed { get; }
    Body? Rigidbody { get; }
}
