namespace Blastrix;

/// <summary>A particle effect and its size.</summary>
public class ParticlePack
{
    public SceneObject ParticleSceneObject;
    public float Scale = 1;
}

/// <summary>Particle effects for one purpose. Each time, one of them is picked at random.</summary>
public class ParticleDataset : DataSet
{
    public ParticlePack[] ParticlePacks = [];

    /// <summary>Plays it at the position of the data set's own actor.</summary>
    public SceneObject? PlayRandom(float scale) => PlayRandom(scale, Actor!.MovementTransform.Position, Actor.MovementTransform.Rotation);

    public SceneObject? PlayRandom(float scale, Vector3 position, Quaternion rotation)
    {
        if (ParticlePacks.Length == 0) return null;
        var pack = ParticlePacks[Chance.Range(0, ParticlePacks.Length)];
        return SpawnAt(pack.ParticleSceneObject, pack.Scale, scale, position, rotation);
    }

    public SceneObject? SpawnAt(SceneObject blueprint, float packScale, float scale, Vector3 position, Quaternion rotation)
    {
        var effect = Actor!.GOPool!.Retrieve(blueprint, position, rotation);
        if (effect is null) return null;
        effect.transform.LocalScale = new(packScale * scale);
        effect.SetActive(true);
        return effect;
    }
}

public class ParticleManifest : TemplateSingleDataManifest<ParticleDataset>;

[Toolkit]
public class ListParticleManifest : TemplateDataListManifest<ParticleDataset>;

/// <summary>Plays one of the actor's effects at its position.</summary>
public class PlayParticleState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ParticleDataset> _vfxData = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _vfxData.Required.PlayRandom(1);
        FinishIfNot();
    }
}
