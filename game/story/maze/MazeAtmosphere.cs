/*
 * Adds two effects to a maze: signs that stay hidden until it is completed, and a scream near set
 * points. The signs poll the saved progress once per frame. The sound follows the actor reported
 * by DS_Maze: a change stops the running routines and starts Haunt for the new actor, if there is
 * one. Haunt tests the position and waits for Scream to end before it tests again.
 */
namespace Blastrix;

/// <summary>Shows the signs for the way through a maze after it has been completed.</summary>
public class ACM_MazeSigns : ActorBehaviour
{
    [Authored] SceneObject _signsParent;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        StartRoutine(ShowWhenCompleted(Actor.GetDataSet<DS_MazePersistent>()));
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        StopAllRoutines();
    }

    IEnumerator ShowWhenCompleted(DS_MazePersistent progress)
    {
        _signsParent.SetActive(false);
        while (!progress.IsMazeCompleted) yield return Wait.Frame;
        _signsParent.SetActive(true);
    }
}

/// <summary>Plays a scream when the unit passes certain points of a maze: always the first time, and at random later.</summary>
public class ACM_MazeSound : ActorBehaviour
{
    const float PlayCooldown = 20;
    static readonly Wait _checkInterval = Wait.Seconds(0.1f);

    [Authored] LoadableReferenceHandlerAudioClip _screamSound = new();
    [Authored] float _soundPlayChance = 0.2f, _soundSpawnPointRadius = 1;
    [Authored] Transform _soundSpawnPointsParent;
    [Authored] AudioSource _audioSource;

    DS_Maze _maze = null!;
    /// <summary>
    /// Forces the first scream, and tells the stop code that the clip has been requested. It is not
    /// reset on a stop, so the first scream is forced once per component.
    /// </summary>
    bool _everPlayed;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _maze = Actor.GetDataSet<DS_Maze>();
        _maze.onActorInsideMazeChanged += OnActorInsideChanged;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _maze.onActorInsideMazeChanged -= OnActorInsideChanged;
        StopAllRoutines();
        // Cleared so that the next scream requests the clip anew after its release.
        _audioSource.Clip = null;
        // The clip may still be loading, so the audio source does not show whether it was requested.
        if (_everPlayed) _screamSound.RequestRelease(this, null);
    }

    void OnActorInsideChanged(IActor? maze, IActor? old, IActor? unit)
    {
        StopAllRoutines();
        if (unit is not null) StartRoutine(Haunt(unit));
    }

    IEnumerator Haunt(IActor unit)
    {
        while (unit.IsAlive())
        {
            // After a failed roll, the pause and the check interval add up, so a unit that stays
            // near rolls again about every 1.1 seconds.
            if (IsAtSoundPoint(unit.MovementTransform.Position))
                yield return Chance.Value <= _soundPlayChance || !_everPlayed ? StartRoutine(Scream()) : Wait.Seconds(1);
            yield return _checkInterval;
        }
    }

    bool IsAtSoundPoint(Vector3 position)
    {
        // Z counts in the distance too, so the points need nearly the unit's depth.
        foreach (var point in _soundSpawnPointsParent.Children)
            if (Vector3.Distance(point.Position, position) <= _soundSpawnPointRadius) return true;
        return false;
    }

    IEnumerator Scream()
    {
        // Set before loading, so that a stop halfway through still releases the request.
        _everPlayed = true;
        if (_audioSource.Clip is null)
        {
            var loading = _screamSound.RequestAsset(this, null);
            while (!loading.IsCompleted) yield return Wait.Frame;
            _audioSource.Clip = loading.Result;
        }
        _audioSource.Play();
        while (_audioSource.IsPlaying) yield return Wait.Frame;
        // Haunt waits for this as well, but a change of the actor inside cuts it short.
        yield return Wait.Seconds(PlayCooldown);
    }
}
