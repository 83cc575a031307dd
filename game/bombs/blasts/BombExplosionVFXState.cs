namespace Blastrix;

/// <summary>
/// Shows a bomb's explosion: the blast itself, debris of the ground that it hit, both in that ground's colour, and smoke along the edge of
/// the crater. The bomb stays active until the last puff of smoke is placed.
/// </summary>
public class BombExplosionVFXState : State_BombExplosionExtraBase
{
    const string GroundColliderTag = "ForeGroundCollider";
    /// <summary>The length of the rays that search for the crater's edge, in blast radii.</summary>
    const float RayLength = 0.85f;
    const float RaysPerUnit = 3, HalfFan = 120;
    const int RaysPerFrame = 4;
    const float SmokeDepthInRock = 0.05f;
    const int SmoothSteps = 4;

    [Authored, Resolved] DSGetter<DS_BombExplosionVFX> _explosionVFXDataSet = new();
    /// <summary>Just in front of the ground.</summary>
    [Authored] float _explosionVFXDepth = -0.1f;
    readonly List<Routine> _radialRoutine = [];
    readonly Queue<TerrainBlendingExplosionParticle> _waitingTerrainBlendingExplosionParticle = [];
    ExplosionCalculatedArgs _calculatedArgs;
    int _runningRoutines;
    IBlastrixSettingsService? _settingsService;

    /// <summary>A position on the crater's edge, and the ground there.</summary>
    readonly record struct EdgePoint(Vector3 Place, IActor? Ground);

    DS_BombExplosionVFX Looks => _explosionVFXDataSet.Required;

    protected override void OnGetData()
    {
        base.OnGetData();
        GlobalServices.TryGetService(out _settingsService);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Clear();
    }

    void Clear()
    {
        foreach (var routine in _radialRoutine) StopRoutine(routine);
        _radialRoutine.Clear();
        while (_waitingTerrainBlendingExplosionParticle.TryDequeue(out var particle))
            particle.GetComponent<IGOPoolMember>()?.ReturnToPool();
        UsableData.ComponentsWorkingOnExplosion.Remove(this);
        _runningRoutines = 0;
    }

    protected override void OnExploded(ExplosionSignalArgs explosion)
    {
        var effect = Actor.GOPool!.Retrieve(Looks.BaseExplosionVFX!)!;
        effect.transform.Position = PlaceOf(explosion);
        effect.transform.LocalScale = new(SizeOf(explosion));
        TurnToUser(effect);
        effect.SetActive(true);
        if (effect.TryGetComponent<TerrainBlendingExplosionParticle>(out var particle))
            _waitingTerrainBlendingExplosionParticle.Enqueue(particle);
    }

    protected override void OnExplosionCalculated(ExplosionCalculatedArgs explosion)
    {
        if (!IsRunning) return;
        _calculatedArgs = explosion;
        Guard.Run(ShowGround, this);
        if (!Looks.HasRadialSmoke || _settingsService is { IsHighQuality: false })
        {
            FinishIfNot();
            return;
        }
        _radialRoutine.RemoveAll(static routine => routine.IsEnded);
        _radialRoutine.Add(StartRoutine(LayOutSmoke(explosion.Explosion)));
    }

    /// <summary>Returns the actor of a ground collider. A cell's collider may be on a child object.</summary>
    public static IActor? GetActorFrom(Collider collider)
    {
        if (collider.sceneObject.Tag == GroundColliderTag && collider.transform.Parent is { } cell) return cell.GetComponent<IActor>();
        InteractionExtension.TryGetActorFrom(collider, out var actor);
        return actor;
    }

    /// <summary>Shows the debris of the first matching kind of ground, and colours the waiting effects.</summary>
    void ShowGround()
    {
        foreach (var pieces in Looks.ExplosionParticleDatas)
            if (pieces.TrySpawnExplodeParticle(new()
            {
                Position = PlaceOf(_calculatedArgs.Explosion),
                Size = SizeOf(_calculatedArgs.Explosion),
                OnBeforeSetActiveTrue = OnBeforeActivate,
                OnAfterSetActiveTrue = OnAfterActivate,
                InteractedActors = _calculatedArgs.CutForegrounds,
                GOPool = GOPool!,
            })) break;
        while (_waitingTerrainBlendingExplosionParticle.TryDequeue(out var particle)) particle.SetColorOf(_calculatedArgs.CutForegrounds);
    }

    void OnBeforeActivate(SceneObject instance) => TurnToUser(instance);

    void OnAfterActivate(SceneObject instance) =>
        instance.GetComponent<TerrainBlendingExplosionParticle>()?.SetColorOf(_calculatedArgs.CutForegrounds);

    Vector3 PlaceOf(in ExplosionSignalArgs explosion) => explosion.Position + new Vector3(0, 0, _explosionVFXDepth);

    /// <summary>The average of the actual radius and the one without pressure.</summary>
    float SizeOf(in ExplosionSignalArgs explosion) =>
        (explosion.ExplosionRadius + explosion.OriginalExplosionRadius) / 2 * Looks.BaseVFXScaleMultiplier;

    // The effects are flat and drawn pointing up.
    void TurnToUser(SceneObject effect)
    {
        if (!Looks.LootAtUser) return;
        var way = (Actor.FinalUser.MovementTransform.Position - effect.transform.Position) with { Z = 0 };
        if (way != Vector3.Zero) effect.transform.Up = way;
    }

    IEnumerator LayOutSmoke(ExplosionSignalArgs explosion)
    {
        var working = UsableData.ComponentsWorkingOnExplosion;
        if (_runningRoutines++ == 0 && !working.Contains(this)) working.Add(this);
        var (edge, puffs) = (HListPool<EdgePoint>.Get(), HListPool<EdgePoint>.Get());
        try
        {
            var rays = (int)(explosion.ExplosionRadius * RaysPerUnit);
            IActor? anyGround = null;
            for (var i = 1 - rays; i < rays; i++)
            {
                if (i == 0) continue;
                if (FindEdge(explosion, HalfFan / rays * i) is { } point && !edge.Exists(other => other.Place == point.Place))
                {
                    anyGround ??= point.Ground;
                    edge.Add(point);
                }
                if (i % RaysPerFrame == 0) yield return null;
            }

            if (edge.Count > 2)
            {
                Smooth(edge, anyGround, puffs);
                yield return null;
            }
            else puffs.AddRange(edge);
            foreach (var puff in puffs) ShowSmoke(puff, explosion.Position);
            yield return null;
        }
        finally
        {
            HListPool<EdgePoint>.Return(edge);
            HListPool<EdgePoint>.Return(puffs);
            if (--_runningRoutines <= 0) working.Remove(this);
            if (IsRunning) FinishIfNot();
        }
    }

    /// <param name="angle">In degrees from straight down.</param>
    static EdgePoint? FindEdge(in ExplosionSignalArgs explosion, float angle)
    {
        var middle = explosion.Position.XY();
        var hit = Physics.Raycast(middle, (-Vector2.UnitY).Rotate(angle), RayLength * explosion.ExplosionRadius,
            BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround));
        if (!hit.IsHit) return null;
        return new((hit.Point + middle.DirectionTo(hit.Point) * SmokeDepthInRock).XYZ(), GetActorFrom(hit.Collider));
    }

    /// <summary>Places puffs of smoke on a smooth line through the points, at the configured distance.</summary>
    void Smooth(List<EdgePoint> edge, IActor? anyGround, List<EdgePoint> puffs)
    {
        var last = Vector3.Zero;
        foreach (var sample in new CatmullRom([.. edge.Select(point => point.Place)], SmoothSteps, closedLoop: false).GetPoints())
        {
            if (Vector3.Distance(sample.position, last) <= Looks.RadialSmokeDistance) continue;
            last = sample.position;
            puffs.Add(new(last, NearestGround(edge, last) ?? anyGround));
        }
    }

    static IActor? NearestGround(List<EdgePoint> edge, Vector3 place)
    {
        var (nearest, distance) = (default(IActor), float.MaxValue);
        foreach (var point in edge)
            if (point.Ground is not null && Vector3.DistanceSquared(point.Place, place) is var way && way < distance)
                (nearest, distance) = (point.Ground, way);
        return nearest;
    }

    void ShowSmoke(EdgePoint puff, Vector3 middle)
    {
        Place(Looks.RadialSmokeVFX!, puff.Place).GetComponent<ParticleSystem>()?.Play();
        if (puff.Ground is not { } ground || Looks.TerrainSmokeVFX is not { } dust
            || DS_TerrainCellItem.Of(ground) is not { PlayPostParticleVFX: true }) return;
        Place(dust, puff.Place).GetComponent<BlastrixTerrainDestructionVFX>()!
            .PlayExplosionVFX(middle.XY().DirectionTo(puff.Place.XY()), ground);
    }

    SceneObject Place(SceneObject blueprint, Vector3 place)
    {
        var effect = Actor.GOPool!.Retrieve(blueprint, place, Quaternion.Identity)!;
        effect.SetActive(true);
        return effect;
    }
}
