namespace Blastrix;

/// <summary>Base class for missions that refresh their displays. They only listen to their sources while they are displayed.</summary>
public abstract class Mission_IDisplayUpdatingMissionBase : IMission, IDisplayUpdatingMission
{
    readonly HashSet<object> _updateRequesters = [];

    public event Action? OnDisplayUpdateRequested;

    protected static IInventory Inventory => GlobalDataSets.GetDataSet<IInventory>();

    public virtual void RegisterToUpdateRequestList(object requester)
    {
        if (_updateRequesters.Add(requester) && _updateRequesters.Count == 1) RegisterChanges();
    }

    public virtual void UnRegisterFromUpdateRequestList(object requester)
    {
        if (_updateRequesters.Remove(requester) && _updateRequesters.Count == 0) UnRegisterChanges();
    }

    public abstract bool IsCompleted();
    public abstract float GetTargetProgress();
    public abstract float GetCurrentProgress();
    public abstract string? GetName();
    public abstract string? GetDescription();
    public abstract string? GetProgressText();

    protected abstract void RegisterChanges();
    protected abstract void UnRegisterChanges();
    protected void TriggerUpdate() => OnDisplayUpdateRequested?.Invoke();
}
