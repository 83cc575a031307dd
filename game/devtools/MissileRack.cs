/*
 * On M, Launch takes one pooled missile for each pack, fills in its data sets, then activates and
 * begins it. The lists run in parallel: pack i uses missile i and middle point i, so neither may
 * be shorter than the packs.
 */
namespace Blastrix;

/// <summary>Launches one missile from each pack of its actor's spawner data when M is pressed.</summary>
public class MissileRack : Component
{
    /// <summary>One for each pack.</summary>
    [Authored] SceneObject[] _missiles = [];
    readonly UniqueActorListDataSet _targets = new();

    protected override void WhenTicked()
    {
        if (Keyboard.WasPressed(Key.M)) Launch();
    }

    void Launch()
    {
        var rack = GetComponent<IActor>()!;
        var points = rack.GetDataSet<DoubleTargetBombSpawnerDataset>();
        // All missiles that lock on share this one list, which is kept between launches.
        _targets.TryAdd(BRIXPlayerHelper_Blastrix.BlastrixActor!);
        foreach (var (i, pack) in points.TransformPacks.Index())
        {
            var missile = rack.GOPool!.Retrieve(_missiles[i], pack.SpawnPoint.Position, pack.SpawnPoint.Rotation)!.GetComponent<IActor>()!;
            missile.UserActor = rack;
            // The missile is initialized before its data sets are filled, and begins only once its
            // targets are set.
            missile.InitializeIfNot();
            var middle = points.MidPoints[i].Position.XY();
            missile.GetDataSet<TargetedLaunchedEnemyDataset>().HitPoint = pack.TargetPoint.Position;
            // These data sets are optional; a missile without one skips that assignment.
            missile.TryGetDataSet<CirclingMissileDataset>()?.CirclingStartPoint = middle;
            missile.TryGetDataSet<WavingMissileDataset>()?.WavingStopPoint = middle;
            if (missile.TryGetDataSet<LockableLaunchedEnemyDataset>() is { } lockOn)
                (lockOn.Enemies, lockOn.LaunchDirection) = (_targets, pack.SpawnPoint.Up);
            missile.sceneObject.SetActive(true);
            missile.BeginIfNot();
        }
    }
}
