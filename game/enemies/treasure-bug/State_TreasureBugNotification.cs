namespace Blastrix;

/// <summary>Shows an arrow on the HUD that points from the unit to the treasure bug.</summary>
public class State_TreasureBugNotification : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IRigidbodyDataset> _player = new();
    [Authored] SceneObject _arrowContainer;
    [Authored] RectTransform _arrow;
    [Authored] GenericKey _treasureBugKey;
    [Authored] float _arrowActivateDelay;
    [Authored] float _arrowRotationOffset;
    UniqueActorListDataSet _treasureBugList = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _treasureBugList = ActorUtility.GetOrCreateActorGroupList(_treasureBugKey.ID);
        _arrowContainer.SetActive(false);
        if (IsActiveAndEnabled) StartRoutine(Point());
    }

    // While the map covers the HUD, the routine is stopped or cannot start, so start it again here.
    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        if (IsRunning) StartRoutine(Point());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _arrowContainer.SetActive(false);
    }

    IEnumerator Point()
    {
        yield return Wait.Seconds(_arrowActivateDelay);
        _arrowContainer.SetActive(true);
        while (true)
        {
            if (_treasureBugList.Count > 0)
            {
                var way = _treasureBugList[0].MovementTransform.Position.XY() - _player.Required.Position.XY();
                _arrow.Rotation = Rotations.AboutZ(float.RadiansToDegrees(MathF.Atan2(way.Y, way.X)) + _arrowRotationOffset);
            }
            yield return Wait.Frame;
        }
    }
}
