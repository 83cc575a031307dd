namespace Blastrix;

/// <summary>An effect, and how large it is meant to be.</summary>
public class ParticlePack
{
    public SceneObject ParticleSceneObject;
    public float Scale = 1;
}

/// <summary>Effects for one occasion; each time one of them is taken at random.</summary>
public class ParticleDataset : DataSet
{
    public ParticlePack[] ParticlePacks = [];

    /// <summary>At the place of the data's own actor.</summary>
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

public class ListParticleManifest : TemplateDataListManifest<ParticleDataset>;

/// <summary>Shows one of the actor's effects where it is.</summary>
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
