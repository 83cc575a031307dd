namespace Blastrix;

/// <summary>Base class for bombs that release creatures. When the bomb stops, its remaining creatures are stopped too.</summary>
public abstract class State_CreatureBomb : State_SpecialBomb
{
    const float DistanceFromBomb = 0.25f;

    [Authored, Resolved] DSGetter<DS_CreatureSpawner> _creatureSpawnerDataset = new();

    protected SignalingList<IActor, Actor> Creatures => _creatureSpawnerDataset.Required.SpawnedCreatures;

    protected override void OnExit()
    {
        base.OnExit();
        _creatureSpawnerDataset.Required.RemoveAction(OnWormLifeEnded);
        _creatureSpawnerDataset.Required.ClearCreatures();
    }

    /// <summary>Releases a creature beside the bomb. The direction is in degrees counter-clockwise from up.</summary>
    protected IActor ReleaseOutwards(float degrees, List<Vector3>? targets = null) =>
        Release(Actor.MovementTransform.Position + Vector2.UnitY.Rotate(degrees).XYZ() * DistanceFromBomb,
            Rotations.AboutZ(degrees), targets);

    /// <summary>Releases a creature that lives for the bomb's duration.</summary>
    protected IActor Release(Vector3 position, Quaternion rotation, List<Vector3>? targets = null)
    {
        var worm = SpawnSubBomb(position, rotation, useStackedAttributes: false);
        Creatures.Add(worm);
        var creature = worm.GetDataSet<DS_BlastrixCreature>();
        (creature.WormActiveTime, creature.MovementTargets) = (BombAttributes.Duration, targets ?? []);
        creature.OnCreatureLifeEnded += OnWormLifeEnded;
        worm.sceneObject.SetActive(true);
        worm.BeginIfNot();
        return worm;
    }

    /// <summary>Called after the creature has been removed from <see cref="Creatures"/>.</summary>
    protected abstract void CreatureLifeEnded(IActor worm);

    void OnWormLifeEnded(IActor worm)
    {
        // The creature is pooled and may belong to another bomb next time.
        worm.GetDataSet<DS_BlastrixCreature>().OnCreatureLifeEnded -= OnWormLifeEnded;
        Creatures.Remove(worm);
        CreatureLifeEnded(worm);
    }
}
