namespace Blastrix;

/// <summary>Animates a new marker on the HUD: it appears in its place, or first in the middle of the screen and then moves there.</summary>
public class State_InGamePointNotificationAnimation : MonoStateComponent
{
    [Authored] RectTransform _container;
    [Authored] QuickAnimComponent _quickAnimComponent;
    /// <summary>Seconds in the middle of the screen.</summary>
    [Authored] float _moveDelay = 1.75f;
    [Authored] float _moveDuration = 1;

    protected override void OnEnter()
    {
        base.OnEnter();
        ResetContainer();
        _quickAnimComponent.Play("SilentAppear");
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        ResetContainer();
    }

    /// <summary>Plays the entrance from the middle of the screen.</summary>
    public void TestMove()
    {
        StopAllRoutines();
        StartRoutine(MovementRoutine());
    }

    IEnumerator MovementRoutine()
    {
        Tweens.Kill(_container);
        _quickAnimComponent.Play("Appear");
        _container.Position = (Screen.Size / 2).XYZ();
        yield return Wait.Seconds(_moveDelay);
        _container.MoveLocalTo(Vector3.Zero, _moveDuration);
    }

    void ResetContainer()
    {
        Tweens.Kill(_container);
        (_container.LocalPosition, _container.LocalRotation, _container.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }
}
