namespace Blastrix;

/// <summary>Mutes all of a bomb's creatures except the one nearest to the listener.</summary>
public class ControlMultipleSpawnedCreatureSounds : MonoStateComponent
{
    const int FramesPerChoice = 4;

    [Authored, Resolved] DSGetter<DS_CreatureSpawner> _creatureSpawnerDataset = new();
    [Authored, Resolved] DSGetter<AudioListenerDataset> _audioListenerDataset = DSGetter<AudioListenerDataset>.SingleGlobal();
    Routine? _routine;

    SignalingList<IActor, Actor> Creatures => _creatureSpawnerDataset.Required.SpawnedCreatures;

    protected override void OnEnter()
    {
        base.OnEnter();
        Creatures.onAdd += OnAdded;
        UntilExit(() => Creatures.onAdd -= OnAdded);
        Creatures.onRemove += OnRemoved;
        UntilExit(() => Creatures.onRemove -= OnRemoved);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopChoosing();
        foreach (var creature in Creatures) Mute(creature, false);
    }

    void OnAdded(SignalingList<IActor, Actor> creatures, IActor creature)
    {
        Mute(creature, true);
        _routine ??= StartRoutine(ChooseAudible());
    }

    void OnRemoved(SignalingList<IActor, Actor> creatures, IActor creature)
    {
        Mute(creature, false);
        if (creatures.Count == 0) StopChoosing();
    }

    void StopChoosing()
    {
        StopRoutine(_routine);
        _routine = null;
    }

    IEnumerator ChooseAudible()
    {
        while (true)
        {
            var nearest = Nearest();
            for (var i = 0; i < Creatures.Count; i++) Mute(Creatures[i], Creatures[i] != nearest);
            for (var frame = 0; frame < FramesPerChoice; frame++) yield return Wait.Frame;
        }
    }

    IActor? Nearest()
    {
        var listener = _audioListenerDataset.Required.AudioListener!.transform.Position;
        var (nearest, least) = (default(IActor), float.MaxValue);
        for (var i = 0; i < Creatures.Count; i++)
        {
            if (!Creatures[i].IsAlive()) continue;
            var distance = Vector3.DistanceSquared(Creatures[i].MovementTransform.Position, listener);
            if (distance < least) (nearest, least) = (Creatures[i], distance);
        }
        return nearest;
    }

    static void Mute(IActor creature, bool mute)
    {
        if (creature.IsAlive()) creature.TryGetDataSet<BrixTimelineDataset>()?.AudioSource?.Mute = mute;
    }
}
