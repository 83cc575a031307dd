/*
 * Turns the pixels that a scoring blast removes from a cell into splinters. The explosion signal
 * comes first and only arms the state, by subscribing it to the pixel event. The next pixel event
 * disarms it again, picks random points among the removed pixels and starts a routine that emits
 * them over the following frames.
 */
namespace Blastrix;

/// <summary>Throws splinters when a blast removes pixels from the cell.</summary>
public class State_BoneCell : DestructibleState
{
    const int FramesBeforeFirst = 4;

    [Authored] ParticleSystem _particleSystem;
    /// <summary>The splinters get its colour.</summary>
    [Authored] SpriteRenderer _mainRenderer;
    /// <summary>The probability per pixel. Only one splinter is spawned per frame, so keep it low.</summary>
    [Authored] float _pointDensity = 0.25f;

    bool _isRegistered;

    protected override void OnEnter()
    {
        base.OnEnter();
        _particleSystem.transform.Position = Vector3.Zero;
        Cell.onBeforeExplosionApplied += OnExplosion;
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Cell.onBeforeExplosionApplied -= OnExplosion;
        StopWaiting();
    }

    void OnExplosion(ExplosionSignalArgs explosion)
    {
        // The flag stops a second blast before the pixel event from subscribing again, which would
        // run the handler twice for one removal.
        if (!explosion.GiveScore || explosion.RequestingActor is null || _isRegistered) return;
        _isRegistered = true;
        Cell.DSpriteDestructible.PixelsModified += OnPixelsModified;
    }

    void OnPixelsModified(List<int> pixels)
    {
        StopWaiting();
        var (toWorld, width) = (Cell.DSpriteDestructible.PixelToWorld, Cell.DSpriteDestructible.Field!.Width);
        var points = HListPool<Vector3>.Get();
        // Pixels are numbered row by row: with a width of 64, pixel 130 is x 2, y 2. At a density
        // of 0.25, 40 pixels give about 10 splinters, so 10 frames of emission.
        foreach (var pixel in pixels)
            if (Chance.Range(0f, 1f) < _pointDensity) points.Add(Vector3.Transform(new(pixel % width, pixel / width, 0), toWorld));
        StartRoutine(Emit(points));
    }

    IEnumerator Emit(List<Vector3> points)
    {
        for (var frame = 0; frame < FramesBeforeFirst; frame++) yield return Wait.Frame;
        foreach (var point in points)
        {
            _particleSystem.EmitAt(point, _mainRenderer.Color);
            yield return Wait.Frame;
        }
        // The routine still reads the list long after OnPixelsModified has returned, so it is the
        // routine that hands it back.
        HListPool<Vector3>.Return(points);
    }

    void StopWaiting()
    {
        _isRegistered = false;
        Cell.DSpriteDestructible.PixelsModified -= OnPixelsModified;
    }
}
