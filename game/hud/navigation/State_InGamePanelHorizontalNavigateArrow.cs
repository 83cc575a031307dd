namespace Blastrix;

/// <summary>Shows an arrow to the left or right until the unit is above or below a target.</summary>
public class State_InGamePanelHorizontalNavigateArrow : MonoStateComponent
{
    const float ArrivalDistance = 2;

    [Authored] EventField<SceneObject> _navigateToSceneObject = new();
    [Authored] EventField<SceneObject> _stopNavigationToSceneObject = new();
    [Authored] SceneObject _leftArrow;
    [Authored] SceneObject _rightArrow;
    SceneObject? _navigatedSceneObject;
    Transform _playerTransform = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_navigateToSceneObject, NavigateToSceneObject);
        RegisterToEventField(_stopNavigationToSceneObject, StopNavigationToSceneObject);
        _playerTransform = BRIXPlayerHelper_Blastrix.MovementTransform;
        StopPointing();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopPointing();
    }

    void NavigateToSceneObject(EventArgs args, SceneObject target)
    {
        if (_navigatedSceneObject is null) RegisterUpdate(UpdateMode.Update, OnUpdate);
        _navigatedSceneObject = target;
    }

    void StopNavigationToSceneObject(EventArgs args, SceneObject target)
    {
        if (target == _navigatedSceneObject) StopPointing();
    }

    void OnUpdate()
    {
        var offset = _navigatedSceneObject.IsAlive() ? _navigatedSceneObject.transform.Position.X - _playerTransform.Position.X : 0;
        _leftArrow.SetActive(offset < 0);
        _rightArrow.SetActive(offset > 0);
        if (MathF.Abs(offset) < ArrivalDistance) StopPointing();
    }

    void StopPointing()
    {
        if (_navigatedSceneObject is not null) UnregisterUpdate(UpdateMode.Update, OnUpdate);
        _navigatedSceneObject = null;
        _leftArrow.SetActive(false);
        _rightArrow.SetActive(false);
    }
}
