/*
 * Resets the platform on entry and then follows the game state. Base shows the darkness and stops
 * the particles. Release starts two routines side by side: one hides the darkness after a delay,
 * the other shakes the camera, throws the body and turns the collider back on. A change to another
 * state only stops a pending hiding of the darkness. The callback given to UntilExit undoes the
 * subscription and the entry in the shared list of base points.
 */
namespace Blastrix;

/// <summary>The spring platform on which the unit waits at the fair. It throws the unit into the air when a run starts.</summary>
public class State_SpinEventPlatform : MonoStateComponent
{
    const float Shake = 2, LaunchSpeed = 10;

    /// <summary>The body that is thrown. The platform is there before the unit.</summary>
    [Authored] DSGetter<BasePhysicsDataSet> _physicsDataset = new();
    [Authored] EventField<CameraRigImpulseArgs> _cameraRigImpulseEvent = new();
    [Authored, Resolved] DSGetter<ListDataSet<Transform>> _playerBasePoints = DSGetter<ListDataSet<Transform>>.SingleGlobal();
    /// <summary>Carries the unit. Activated when the unit is above the platform.</summary>
    [Authored] SceneObject _colliderObject;
    [Authored] SceneObject _darkness;
    [Authored] ParticleSystem _particleSystem;
    [Authored] Transform _rebasePoint;
    /// <summary>Has the clip "Launch".</summary>
    [Authored] ClipPlayer _moves;
    Routine? _fading;

    protected override void OnEnter()
    {
        base.OnEnter();
        _colliderObject.SetActive(false);
        _darkness.SetActive(false);
        _particleSystem.sceneObject.SetActive(false);
        var points = _playerBasePoints.Required.List;
        // The list is global and outlives this state. Remove takes out one entry, so a second one
        // would stay behind after the exit.
        if (!points.Contains(_rebasePoint)) points.Add(_rebasePoint);
        BrixGameStateProvider.onGameStateChanged += OnPlayerReleasedChanged;
        UntilExit(() =>
        {
            BrixGameStateProvider.onGameStateChanged -= OnPlayerReleasedChanged;
            _darkness.SetActive(false);
            points.Remove(_rebasePoint);
        });
    }

    void OnPlayerReleasedChanged(BlastrixGameState old, BlastrixGameState state)
    {
        // If Base follows a release within 0.4 seconds, the old routine would otherwise switch off
        // the darkness that is shown again here.
        StopRoutine(_fading);
        if (state is not (BlastrixGameState.Base or BlastrixGameState.Release)) return;
        _colliderObject.SetActive(false);
        _darkness.SetActive(true);
        if (state == BlastrixGameState.Base)
        {
            _particleSystem.Stop();
            return;
        }
        _fading = StartRoutine(DisableDarknessAfterDelay(0.4f));
        StartRoutine(LaunchRigidbody());
    }

    IEnumerator DisableDarknessAfterDelay(float delay)
    {
        yield return Wait.Seconds(delay);
        _darkness.SetActive(false);
    }

    IEnumerator LaunchRigidbody()
    {
        yield return Wait.Frame;
        _cameraRigImpulseEvent.Raise(Actor, new(Shake));
        yield return Wait.Frame;
        _particleSystem.sceneObject.SetActive(true);
        _particleSystem.Play();
        _moves.Play("Launch");
        yield return Wait.Seconds(0.05f);
        _physicsDataset.GetDataSet(Actor)!.Rigidbody.SetVelocity(new(0, LaunchSpeed));
        // At speed 10 the body rises by at most 3 units in this time, less what gravity takes,
        // before the collider is back.
        yield return Wait.Seconds(0.3f);
        _colliderObject.SetActive(true);
        yield return Wait.Seconds(1);
        _particleSystem.sceneObject.SetActive(false);
    }
}
