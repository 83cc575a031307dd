namespace Blastrix;

/// <summary>Adds score for the pixels that a blast removes from the cell, and reports the dug area.</summary>
public class DestructibleScoreState : DestructibleState
{
    /// <summary>In seconds. Cuts are applied within a few frames, so a blast without a cut after this time has removed nothing.</summary>
    const float LongestWait = 0.5f;

    [Authored] EventField<RadialScoreRequest> _radialScoreCalculationRequested = new();
    [Authored] EventField<TerrainDestruction> _terrainDestructionEvent = new();
    /// <summary>The blast whose cut has not been applied yet.</summary>
    (IActor Scorer, float Radius, Vector3 Position, float Time)? _pending;

    protected override void OnEnter()
    {
        base.OnEnter();
        Cell.onBeforeExplosionApplied += OnExplosion;
        Cell.onIsActiveChanged += OnIsActiveChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        Cell.onBeforeExplosionApplied -= OnExplosion;
        Cell.onIsActiveChanged -= OnIsActiveChanged;
        StopWaiting();
    }

    void OnExplosion(ExplosionSignalArgs explosion)
    {
        if (!explosion.GiveScore || explosion.RequestingActor is not { } bomb || Clock.Now - _pending?.Time < LongestWait) return;
        StopWaiting();
        _pending = (bomb.FinalUser, explosion.ExplosionRadius, explosion.Position, Clock.Now);
        Cell.DSpriteDestructible.PixelsModified += OnPixelsModified;
    }

    // A blast that removed nothing is still waiting, and must not get the score of saved cuts that are applied later.
    void OnIsActiveChanged(IActor actor, bool isActive)
    {
        if (!isActive) StopWaiting();
    }

    void OnPixelsModified(List<int> pixels)
    {
        var (scorer, radius, position, _) = _pending!.Value;
        StopWaiting();
        var score = (int)(Cell.ItemKeyProvider.GetDataSet<DS_TerrainCellItem>().ScoreMultiplier * pixels.Count);
        if (scorer.IsAlive()) _radialScoreCalculationRequested.Raise(scorer, new(Actor, score, radius, position));

        var field = Cell.DSpriteDestructible.Field!;
        var pointDensity = Cell.OriginalColliderBounds.Size.Length() / (field.Width * field.Height);
        _terrainDestructionEvent.Raise(Actor, new(pointDensity * pixels.Count, Actor));
    }

    void StopWaiting()
    {
        _pending = null;
        Cell.DSpriteDestructible.PixelsModified -= OnPixelsModified;
    }
}

public readonly record struct TerrainDestruction(float Destruction, IActor DestructedTile);
