/*
 * Turns the hit that empties an ore's health into a sound, a collect event and, where the camera
 * sees it, a burst of fragments. OnModificationApplied calls Collect for that hit and raises the
 * health event for each modification. Collect hides the intact object and starts UnStableRoutine,
 * unless LeavesPieces rules it out for the kind of damage.
 */
namespace Blastrix;

/// <summary>Gives ore to the actor that has blasted it free, and breaks the ore's object.</summary>
public class State_MineResourceCollectControl : AttributeHandleOwnerState
{
    [Authored, Resolved] DSGetter<DS_MineResource> _resourceDataset = new();
    [Authored, Resolved] DSGetter<DS_TerrainSpawned> _terrainSpawned = new();
    [Authored, Resolved(Optional = true)] DSGetter<EnCameraDataset> _cameraDataset = DSGetter<EnCameraDataset>.SingleGlobal();
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _soundData = new();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _mineResourceEventSignal = new();
    [Authored] EventField<PlaySoundArgs> _playSoundEvent = new();
    /// <summary>Arguments: the object's index in its pack, its new health.</summary>
    [Authored] EventField<int, float> _mineHealthChanged = new();
    Routine? _routine;

    public DS_MineResource MineResource => _resourceDataset.Required;
    public DS_TerrainSpawned TerrainSpawned => _terrainSpawned.Required;

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_routine);
        _cameraDataset.Forget(); // the pool outlives the map
    }

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        base.OnModificationApplied(args, change);
        // Only the step across zero counts: a change from 5 to -3 collects, but a further hit from
        // 0 to -3 does not, so the ore is given once.
        if (change.NewValue <= 0 && change.OldValue > 0) Collect(args);
        _mineHealthChanged.Raise(Actor, TerrainSpawned.ID, change.NewValue);
    }

    void Collect(AttributeModificationArgs args)
    {
        if (_soundData.Required.Clips.GetRandom() is { } sound) _playSoundEvent.Raise(Actor, new(sound.AudioClip, sound.Volume));
        // The ore goes to this actor, whereas the fragments depend on args.Applier, which may be a
        // different one.
        var collector = args.RequesterFinalUser;
        _mineResourceEventSignal.Raise(collector, new(TerrainSpawned.ItemKey, 1, Actor, collector));
        TerrainSpawned.StableSceneObject.SetActive(false);
        if (LeavesPieces(args.Applier)) _routine = StartRoutine(UnStableRoutine(args));
    }

    /// <summary>
    /// Without an applier no tag can match, so the ore leaves pieces.
    /// </summary>
    bool LeavesPieces(IActor? applier)
    {
        foreach (var type in MineResource.BrokenPieceSpawnBlockedDamageTypes)
            if (applier?.ContainsTag(type.ID) == true) return false;
        return true;
    }

    IEnumerator UnStableRoutine(AttributeModificationArgs args)
    {
        var place = Actor.MovementTransform.Position;
        // Falls back to the main camera if the gameplay camera is missing. If no camera sees the
        // place, the routine ends before it takes anything from the pool.
        if ((_cameraDataset.Data?.GamePlayCamera.OrNull() ?? Camera.Main) is not { } camera || !camera.Sees(place)) yield break;

        // The fragments fly out on the side of the blast, where the rock is open.
        if (args.Applier is null
            || !args.Applier.TryGetDataSet<DamageDataset>(out var damage))
            Log.Error($"{Actor.name} was broken by a blast without a position.", this);
        else if (damage.DamagePosition is { } blast) place += place.DirectionTo(blast) / 2;

        var pieces = GOPool!.Retrieve(MineResource.BrokenPieceBlueprint, place, Quaternion.Identity)!.GetComponent<MineFracturedParts>()!;
        // The material is passed on each run, because MineFracturedParts clears its renderers when
        // it is disabled.
        yield return pieces.ActivateFracturedParts(MineResource.BrokenMaterial);
    }
}
