namespace Blastrix;

/// <summary>The debris for one kind of ground, shown when a blast has hit that kind.</summary>
public class ExplosionParticleData : DataAsset
{
    public SceneObject ParticleBlueprint;
    public InteractionFilter InteractionFilter = new();
    public float BaseScale = 1;

    public struct SpawnArgs
    {
        public Vector3 Position;
        public float Size;
        public Action<SceneObject>? OnBeforeSetActiveTrue;
        public Action<SceneObject>? OnAfterSetActiveTrue;
        /// <summary>The ground that the blast has hit.</summary>
        public List<IActor> InteractedActors;
        public IGOPool GOPool;
    }

    /// <summary>Returns whether the blast has hit this kind of ground.</summary>
    public bool TrySpawnExplodeParticle(SpawnArgs args)
    {
        if (!HasAnyOfItsKind(args.InteractedActors) || args.GOPool.Retrieve(ParticleBlueprint) is not { } particle) return false;
        particle.transform.Position = args.Position;
        particle.transform.LocalScale = new(args.Size * BaseScale);
        args.OnBeforeSetActiveTrue?.Invoke(particle);
        particle.SetActive(true);
        args.OnAfterSetActiveTrue?.Invoke(particle);
        return true;
    }

    bool HasAnyOfItsKind(List<IActor> actors)
    {
        foreach (var actor in actors)
            if (InteractionFilter.CheckForTags(actor)) return true;
        return false;
    }
}
