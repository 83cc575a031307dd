/*
 * Gives the unit's controller an empty module for `_duration` seconds when a bomb is used while
 * there is input, and then withdraws it. `OnBombUsed` starts `Halt`, which requests control, waits
 * and calls `Release`.
 */
namespace Blastrix;

/// <summary>
/// A movement module that does nothing. It interrupts the crawl for a moment after each bomb, so that the blast can push the unit.
/// </summary>
public class Actor_EndMovementForADurationOnBomb : Actor
{
    [Authored] DS_BlastrixMovementModule _blastrixMovementModule = new();
    [Authored] float _duration = 0.2f;
    DS_Blastrix _blastrix = null!;
    DS_InputDataset _inputDataset = null!;
    IBlastrixMovementController _movementController = null!;
    /// <summary>
    /// True from the request until the release, even if control was refused, so that `Release` also
    /// withdraws a request that is still waiting.
    /// </summary>
    bool _isRequested;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        this.SetDataSet(_blastrixMovementModule);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _blastrix = FinalUser.GetDataSet<DS_Blastrix>();
        _inputDataset = FinalUser.GetDataSet<DS_InputDataset>();
        _movementController = FinalUser.GetDataSet<IBlastrixMovementController>();
        _blastrix.onBlastrixUsedUsableItem += OnBombUsed;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _blastrix.onBlastrixUsedUsableItem -= OnBombUsed;
        // Stopping the routine skips the release at the end of `Halt`, so it has to follow here.
        StopAllRoutines();
        Release();
    }

    void OnBombUsed(BlastrixUseBombRequestArgs use)
    {
        // Restarts the time: with 0.2 seconds, a second bomb after 0.15 ends the halt at 0.35.
        StopAllRoutines();
        if (_inputDataset.HasInput) StartRoutine(Halt());
        else Release();
    }

    IEnumerator Halt()
    {
        if (!_isRequested) _movementController.TryRequestTakeControl(this);
        _isRequested = true;
        yield return Wait.Seconds(_duration);
        Release();
    }

    void Release()
    {
        if (!_isRequested) return;
        _isRequested = false;
        _movementController.RequestReleaseControl(this);
    }
}
