namespace Blastrix;

/// <summary>Keeps the digging particles at the head, and plays them while there is rock ahead.</summary>
public class CreatureParticleControlState : CreatureState
{
    const float ProbeRadius = 0.25f;

    [Authored] int _frameCountPerOverlap = 3;
    [Authored] LayerMask _layer = new(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround));

    protected override IEnumerator Live()
    {
        var particles = Creature.DiggingParticle.GetComponent<ParticleSystem>()!;
        yield return Wait.Frame;
        for (var frames = 0; ; frames++)
        {
            yield return Wait.EndOfFrame;
            particles.transform.SetPositionAndRotation(Head.Position, Head.Rotation);
            if (frames != _frameCountPerOverlap) continue;
            frames = 0;
            var isInRock = Physics.OverlapCircle((Head.Position + Creature.Heading).XY(), ProbeRadius, _layer) is not null;
            if (isInRock && !particles.IsEmitting) particles.Play();
            else if (!isInRock && particles.IsEmitting) particles.Stop();
        }
    }
}

/// <summary>Plays the creature's timeline, and fades out its sound when the creature dies.</summary>
public class CreatureTimelineControlState : PlayTimelineDataState
{
    [Authored, Resolved] DSGetter<DS_BlastrixCreature> _creatureDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var creature = _creatureDataset.Required;
        creature.OnCreatureLifeEnded += StopTimeline;
        UntilExit(() => creature.OnCreatureLifeEnded -= StopTimeline);
    }

    void StopTimeline(IActor creature) => Timeline.StopIfNot();
}

/// <summary>Makes a dying creature disappear in puffs of smoke, one at its head and one at each body part.</summary>
public class CreatureVanishState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixCreature> _creatureDataset = new();
    [Authored, Resolved(Optional = true)] DSGetter<WormDataset> _wormDataset = new();
    /// <summary>A pooled effect that plays when enabled.</summary>
    [Authored] SceneObject _puff;

    protected override void OnEnter()
    {
        base.OnEnter();
        var creature = _creatureDataset.Required;
        creature.OnCreatureLifeEnded += Vanish;
        UntilExit(() => creature.OnCreatureLifeEnded -= Vanish);
        FinishIfNot();
    }

    void Vanish(IActor creature)
    {
        PuffAt(_creatureDataset.Required.Head);
        foreach (var point in _wormDataset.Data?.WormPoints ?? []) PuffAt(point);
    }

    void PuffAt(Transform part) => GOPool!.Retrieve(_puff, part.Position, Quaternion.Identity)!.SetActive(true);
}
