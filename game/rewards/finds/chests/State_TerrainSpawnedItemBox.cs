/*
 * Runs a chest in the ground from its appearance until its collection is announced. On entering,
 * it may add itself to the modifiers of its health, where Modify cancels a hit and starts Jump;
 * after the landing, it is removed again. A lethal change puts the collect arguments in a queue,
 * and Collect raises them once: immediately, after a delay, or at the latest on exit. Health 0 is
 * reported only together with that event.
 */
namespace Blastrix;

/// <summary>Opens a chest in the ground when its health reaches 0. Some chests dodge a hit first by jumping away into the rock.</summary>
public class State_TerrainSpawnedItemBox : BreakableFindState, IAttributeModificationModifier
{
    /// <summary>
    /// The edge length of the cells into which the landing area is divided, and the diameter of the
    /// circle that tests each cell for ground.
    /// </summary>
    const float SampleSize = 0.5f;
    static readonly QueryFilter _ground = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);
    /// <summary>The first hit on such a chest after the start of the game is never dodged.</summary>
    static bool _firstThrown;

    [Authored, Resolved] DSGetter<DS_TerrainSpawnedItemBox> _chestData = new();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _chestCollectedEvent = new();
    /// <summary>The delay between opening and the collect event, in seconds.</summary>
    [Authored] float _collectDelay;

    ItemKeyProviderCountPack _givenCountPack = null!;
    /// <summary>
    /// Set from the opening until Collect takes it. While it is null, Collect does nothing, so it
    /// can be called from several places.
    /// </summary>
    TerrainSpawnedItemCollectArgs? _collectArgsInQueue;
    SceneObject? _stabAnimationInstance;
    Routine? _routine;
    /// <summary>
    /// While this is true, further hits are cancelled without starting a second jump.
    /// </summary>
    bool _isThrowing;

    static State_TerrainSpawnedItemBox() => Statics.OnReset(() => _firstThrown = false);

    public DS_TerrainSpawnedItemBox ChestData => _chestData.Required;

    Transform Moved => Actor.MovementTransform;
    Rect WorldThrowArea => RectUtility.GetWorldRect(ChestData.ThrowArea, TerrainSpawned.StableSceneObject.transform);

    protected override void OnEnter()
    {
        base.OnEnter();
        _givenCountPack = GetGivenChest();
        _isThrowing = false;
        // An interrupted jump can leave the cavity hidden and the chest rotated or scaled, so this
        // is reset for chests that can jump.
        if (ChestData.ThrowPossibility > 0)
        {
            ChestData.CavityVisual?.SetActive(true);
            (Moved.Rotation, Moved.LocalScale) = (Quaternion.Identity, Vector3.One);
        }

        // A chest whose box has nothing to give counts as broken from the start. Returning here
        // also keeps it from being added as a modifier.
        if (!_givenCountPack.ItemKey.GetDataSet<DS_ItemBox>().CanGiveAnyItem())
        {
            _attribute.Required.Current = 0;
            HideIntactLook();
            return;
        }
        TerrainSpawned.StableSceneObject.SetActive(!TerrainSpawned.IsBuried);
        if (ChestData.ThrowPossibility > 0 && Chance.Value <= ChestData.ThrowPossibility)
            _handle.Required.AttributeModificationModifiers.Add(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        // The delayed routine has just been stopped, so a chest that is still in the queue is
        // collected here. Otherwise, leaving the state during the delay would lose it.
        Collect();
        RemoveStab();
        StopDodging();
    }

    public virtual ItemKeyProviderCountPack GetGivenChest() => TerrainSpawned.ItemKey.GetDataSet<DS_GivenItem>().GetGivenItem(1);

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        if (!change.IsLethal)
        {
            // Until the chest has been collected, the pack must not save it as taken.
            if (_collectArgsInQueue is null) ReportHealth(change.NewValue);
            return;
        }
        // A broken chest must not jump away when it is hit again during the collect delay.
        StopDodging();
        PlayOpenSound();
        HideIntactLook();
        ChestData.OpenParticle.Play();
        _collectArgsInQueue = new(_givenCountPack.ItemKey, _givenCountPack.Count, Actor, args.RequesterFinalUser);
        if (_collectDelay > 0) this.StartCleanRoutine(CollectLater(), ref _routine);
        else Collect();
    }

    IEnumerator CollectLater()
    {
        yield return Wait.Seconds(_collectDelay);
        Collect();
    }

    void Collect()
    {
        if (_collectArgsInQueue is not { } collected) return;
        // Cleared before the event is raised, so that a listener that makes this state exit cannot
        // cause a second collection.
        _collectArgsInQueue = null;
        ReportHealth(0);
        _chestCollectedEvent.Raise(Actor, collected);
    }

    /// <summary>
    /// Decides whether a hit counts. Returning early leaves it as it is; the last line offsets it
    /// with its opposite, so a modification of -5 is countered by 5 and the chest loses no health.
    /// </summary>
    public void Modify(AttributeModificationArgs args)
    {
        // The flag is shared by all chests and is checked before the damage tags, so a hit that
        // could not be dodged anyway also uses it up.
        if (!_firstThrown)
        {
            _firstThrown = true;
            return;
        }
        // One matching tag is enough to let the hit through. A hit without an applier has no tags
        // and can be dodged.
        foreach (var type in ChestData.ThrowBlockedDamageTypes)
            if (args.Applier?.ContainsTag(type.ID) == true) return;

        // The direction leads from the unit to the chest. Without a known unit, the chest's own
        // position is used, which gives no direction, and Throw then picks a random one.
        if (!_isThrowing) Throw((args.RequesterFinalUser ?? Actor).MovementTransform.Position.XY().DirectionTo(Moved.Position.XY()));
        args.ModifyValue(-args.Modification, this);
    }

    public void Throw(Vector2 hitPointDirection)
    {
        // With a zero direction, the dot product would be 0 for each candidate, and only the
        // distance would decide.
        if (hitPointDirection == Vector2.Zero) hitPointDirection = Vector2.Zero.DirectionTo(Chance.InsideUnitCircle);
        StartRoutine(Jump(GetThrowPosition(GetPossibleThrowPositions(), hitPointDirection)));
    }

    /// <summary>Returns the centres of the cells in the area that contain rock, column by column. Bedrock does not count.</summary>
    public List<Vector2> GetPossibleThrowPositions()
    {
        // Cells at the edge count even if they are only partly inside: an area of 3 by 1.2 gives 6
        // columns and 3 rows.
        var area = WorldThrowArea;
        var hollows = GlobalDataSets.TryGetDataSet<DS_MapHollows>();
        List<Vector2> spots = [];
        for (var column = 0; column < MathF.Ceiling(area.Width / SampleSize); column++)
            for (var row = 0; row < MathF.Ceiling(area.Height / SampleSize); row++)
            {
                var centre = area.Min + new Vector2(column + 0.5f, row + 0.5f) * SampleSize;
                // If there is no data about hollows, the comparison with false still passes, and
                // the physics test decides alone.
                if (hollows?.IsRock(centre) != false && Physics.OverlapCircle(centre, SampleSize / 2, _ground) is not null)
                    spots.Add(centre);
            }
        return spots;
    }

    /// <summary>Returns the position with the highest score, or the first of several.</summary>
    public Vector2 GetThrowPosition(List<Vector2> candidates, Vector2 hitPointDirection)
    {
        if (candidates.Count == 0) return GetRandomThrowPositionInRect();
        var start = Moved.Position.XY();
        // Distances are divided by the largest one, so that they count from 0 to 1 whatever the
        // size of the area. The check for 0 below covers the case in which the only candidate is
        // the start itself.
        var farthest = candidates.Max(spot => Vector2.Distance(start, spot));
        // With the weights 1 and 3, a spot straight away from the unit at half the largest
        // distance scores 0.5 + 3 = 3.5, while the farthest spot, if it lies at a right angle,
        // scores only 1 + 0 = 1.
        return candidates.MaxBy(spot => (farthest > 0 ? Vector2.Distance(start, spot) / farthest : 0) * ChestData.ThrowDistanceWeight
            + Vector2.Dot(start.DirectionTo(spot), hitPointDirection) * ChestData.ThrowDirectionWeight);
    }

    /// <summary>
    /// The fallback when no cell contains rock. The point is not tested for ground.
    /// </summary>
    public Vector2 GetRandomThrowPositionInRect()
    {
        var area = WorldThrowArea;
        return new(Chance.Range(area.Min.X, area.Max.X), Chance.Range(area.Min.Y, area.Max.Y));
    }

    IEnumerator Jump(Vector2 target)
    {
        var (chest, start) = (ChestData, Moved.Position.XY());
        _isThrowing = true;
        chest.CavityVisual?.SetActive(false);
        RemoveStab();
        if (chest.StabAnimationBlueprint is { } stab) _stabAnimationInstance = Objects.Clone(stab, Moved.Position, Quaternion.Identity);

        // The loop runs only while the elapsed time is below the duration, so the time stays below
        // 1 and the division is never by 0.
        for (var elapsed = Clock.Delta; elapsed < chest.ThrowDuration; elapsed += Clock.Delta)
        {
            var time = elapsed / chest.ThrowDuration;
            // Clamped so that a curve that overshoots cannot carry the chest past the start or the
            // target. The height, scale and rotation are used as the curves give them.
            var place = Vector2.Lerp(start, target, Math.Clamp(chest.ThrowMovementCurve.Evaluate(time), 0, 1));
            Moved.Position = new(place.X, place.Y + chest.ThrowParabolicCurve.Evaluate(time), Moved.Position.Z);
            Moved.LocalScale = new(chest.ThrowScaleCurve.Evaluate(time));
            Moved.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, float.DegreesToRadians(chest.ThrowRotationCurve.Evaluate(time)));
            _stabAnimationInstance?.transform.Position = Moved.Position;
            yield return null;
        }

        _isThrowing = false;
        // Otherwise, it would later be back where it was, in the hole of the explosion.
        if (Actor.UserActor?.TryGetDataSet<DS_TerrainSpawnedItemPack>() is { } pack)
            pack.SpawnedItemsSave.Move(TerrainSpawned.ID, Moved.Position.XY());
        chest.CavityVisual?.SetActive(true);
        _stabAnimationInstance?.GetComponent<TerrainSpawnedItemBoxStabAnimation>()!.OnStab(Actor);
        // The chest remains a modifier for one more frame, so a hit that follows the landing
        // signal can still be cancelled.
        yield return null;
        StopDodging();
    }

    void StopDodging() => _handle.Required.AttributeModificationModifiers.Remove(this);

    void RemoveStab()
    {
        // The clone may already have been destroyed elsewhere, so it is checked first. The
        // reference is dropped in both cases.
        if (_stabAnimationInstance.IsAlive()) _stabAnimationInstance.Destroy();
        _stabAnimationInstance = null;
    }
}
