namespace Blastrix;

/// <summary>The animation after an accepted offer: a bomb grows and bursts into small ones that fly to the bomb counter.</summary>
public class State_RefilledNotification : MonoStateComponent
{
    const float SpawnDelay = 1.5f, ScaleDuration = 0.25f;

    [Authored] SceneObject _defaultBombSpawnStart;
    [Authored] ParticleSystem _defaultBombSpawnStartParticle;

    protected override void OnEnter()
    {
        base.OnEnter();
        _defaultBombSpawnStart.SetActive(true);
        _defaultBombSpawnStart.transform.LocalScale = Vector3.One;
        StartRoutine(MainRoutine());
        UntilExit(StopAllRoutines);
    }

    IEnumerator MainRoutine()
    {
        yield return Wait.Seconds(SpawnDelay);
        yield return _defaultBombSpawnStart.transform.ScaleTo(1.25f, ScaleDuration);
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            MovementArgs = new()
            {
                SpawnTransform = _defaultBombSpawnStart.transform, SplineType = CurveMotionSplineType.UShapedSpline,
            },
            ItemFlowArgs = new()
            {
                GivenItems = [new(DS_BlastrixCurrencyProvider.DefaultBombKey, 100)], // enough icons for a full refill
                SpawnCountRange = new(30, 40),
                SpawnPositionRandomnessForAxises = new(50, 50),
                DestinationPositionRandomnessForAxises = new(40, 40),
            },
        });
        _defaultBombSpawnStart.SetActive(false);
        _defaultBombSpawnStartParticle.Play();
    }
}
