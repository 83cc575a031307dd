namespace Blastrix;

/// <summary>Shows a notification on the minimap button when an actor enters, and can make the panel scroll to a position.</summary>
public class MinimapNotificationRequesterArea : TriggerArea2D
{
    /// <summary>Only applies when the area is not limited per level.</summary>
    [Authored] bool _oneTimeOnly;
    [Authored] bool _onceEveryLevel = true;
    [Authored] bool _clearOnExit;
    [Authored] MinimapNotificationType _notificationType;
    [Authored] bool _addToFocusList;
    [Authored] Transform? _focusPoint;

    int _lastAttemptLevel = -1;
    bool _addedOnce;

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        if (!GlobalDataSets.TryGetDataSet<DS_MiniMapGlobal>(out var miniMapGlobal)) return;
        if (_onceEveryLevel && GlobalDataSets.TryGetDataSet<IProgressionDataSet>(out var progression))
        {
            if (progression.CurrentLevelCount == _lastAttemptLevel) return;
            _lastAttemptLevel = progression.CurrentLevelCount;
        }
        else if (_oneTimeOnly && _addedOnce) return;
        Add(miniMapGlobal);
    }

    protected override void OnExitPassed(Collider other, IActor? actor)
    {
        base.OnExitPassed(other, actor);
        if (_clearOnExit) Remove();
    }

    // The registry outlives the map.
    protected override void WhenDestroyed() => Remove();

    public void Add(DS_MiniMapGlobal miniMapGlobal)
    {
        miniMapGlobal.MinimapNotificationRequesters[this] = _notificationType;
        _addedOnce = true;
        if (_addToFocusList && _focusPoint.IsAlive())
            miniMapGlobal.AddFocusRequestedPoint(DS_MapLoad.GlobalSingle.ActiveMap, _focusPoint.Position.XY());
    }

    void Remove()
    {
        if (GlobalDataSets.TryGetDataSet<DS_MiniMapGlobal>(out var miniMapGlobal))
            miniMapGlobal.MinimapNotificationRequesters.Remove(this);
    }
}
