/*
 * Runs a fossil from the entry into its cell until its bone has flown to the player. OnEnter hides
 * a fossil whose item is already discovered; otherwise it resets the damage and requests the
 * sprites, and OnSpriteLoaded makes the cell touchable. The lethal hit marks the item as
 * discovered, stores it in _pending and starts two routines: Collect gives the item and moves the
 * bone, while Collapse scatters the rubble. OnExit can interrupt both, so it hands over an item
 * that is still pending.
 */
namespace Blastrix;

/// <summary>
/// Controls a fossil's cell: shows which bomb is required, breaks it when its health reaches 0, and sends its bone to the player.
/// </summary>
public class State_FossilControl : AttributeHandleOwnerState
{
    const float BoneSpeed = 3.5f, ArrivedWithin = 0.1f;
    static readonly Wait _boneShown = Wait.Seconds(2.5f);

    [Authored, Resolved] DSGetter<DS_Destructible> _destructible = new();
    [Authored, Resolved] DSGetter<DS_BigFossil> _bigFossil = new();
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _soundData = new();
    [Authored, Resolved] DSGetter<EnCameraDataset> _cameras = DSGetter<EnCameraDataset>.SingleGlobal();
    [Authored, Resolved]
    DSGetter<DS_ItemDiscoveryGlobalPersistent> _itemDiscovery = DSGetter<DS_ItemDiscoveryGlobalPersistent>.SingleGlobal();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _mineResourceEventSignal = new();
    [Authored] EventField<ItemKeyProvider> _bombRequired = new(), _bombRequiredSprite = new();

    float _lastDenyTime;
    Sprite? _stone;
    /// <summary>Set between breaking and giving the item.</summary>
    TerrainSpawnedItemCollectArgs? _pending;

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    DS_Destructible Cell => _destructible.Required;
    DS_BigFossil Fossil => _bigFossil.Required;
    ItemKeyProvider Item => Cell.ItemKeyProvider;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_itemDiscovery.Required.IsItemDiscovered(Item))
        {
            Vanish();
            return;
        }

        // The holes are not saved, so reset the damage too.
        _handle.Required.ResetToDefault();
        // This comes before the texture request, because a callback that runs immediately would
        // otherwise have its SetTouchable(true) undone.
        SetTouchable(false);
        var icon = new IconRequester_SpriteRenderers(Fossil.FossilBoneRenderers);
        icon.Request(Item);
        UntilExit(icon.Release);
        var textures = Item.GetDataSet<DS_LoadableTextureOwner>();
        textures.RequestTexture(OnSpriteLoaded);
        UntilExit(() => textures.RequestReleaseTexture(OnSpriteLoaded));

        Fossil.MiniMapContent.MiniMapContentName = Item.MinimizedKey;
        Fossil.MiniMapContent.IsActive = true;
        Fossil.FossilBone.SetActive(_attribute.Required.Current > 0);
        // Collect shrinks and moves the bone, so both are put back in case the state is entered
        // again.
        Fossil.FossilBone.transform.LocalScale = Vector3.One;
        Fossil.FossilBone.transform.LocalPosition = new(0, 0, -0.2f);
        Cell.onExplosionDenied += OnExplosionDenied;
        UntilExit(() => Cell.onExplosionDenied -= OnExplosionDenied);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        // Collect may have been stopped during its wait. The item already counts as discovered, so
        // the fossil would vanish on the next entry and the item would be lost.
        GivePending();
        foreach (var piece in Fossil.BrokenPieces.Keys) piece.OrNull()?.sceneObject.SetActive(false);
        Fossil.UnStableSceneObject.OrNull()?.SetActive(false);
        Fossil.MiniMapContent.IsActive = false;
        Objects.Destroy(_stone);
        _stone = null;
    }

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        if (!change.IsLethal) return;
        _soundData.Required.PlayRandom(1);
        foreach (var (piece, position) in Fossil.BrokenPieces) Fragments.Restore(piece, position);
        Fossil.StableSceneObject.SetActive(false);
        _itemDiscovery.Required.AddToDiscovered(Item);
        _pending = new(Item, 1, Actor, args.RequesterFinalUser);
        StartRoutine(Collect(args.RequesterFinalUser));
        StartRoutine(Collapse(args.Applier?.TryGetDataSet<DamageDataset>()?.DamagePosition));
    }

    void OnSpriteLoaded(Texture? texture)
    {
        if (texture is null) return;
        // The scale makes the sprite as wide as the collider: 256 pixels on a collider of 2 units
        // give 128 pixels per unit.
        Fossil.FossilBackgorund.Sprite = _stone = new(texture, texture.Width / Cell.OriginalColliderBounds.Size.X);
        SetTouchable(true);
        if (Cell.DSpriteDestructible is DestructibleShape pixels) pixels.Shape = _stone;
    }

    void SetTouchable(bool isTouchable)
    {
        Fossil.FossilCollider.enabled = isTouchable;
        Cell.OriginalCollider?.enabled = isTouchable;
    }

    void OnExplosionDenied(ExplosionSignalArgs explosion)
    {
        // Ignored explosions do not restart the cooldown. With a cooldown of 1 second, denials at
        // 10, 10.5 and 11.2 seconds raise the events at 10 and 11.2.
        if (_attribute.Required.Current <= 0 || Clock.Now - _lastDenyTime <= Fossil.DenyAnimationCooldown) return;
        _lastDenyTime = Clock.Now;
        _bombRequired.Raise(Actor, Fossil.RequiredItem);
        _bombRequiredSprite.Raise(Actor, Fossil.RequiredItem);
    }

    IEnumerator Collect(IActor? collector)
    {
        Fossil.CollectAnimation.Play("Collect");
        Fossil.FossilCollider.enabled = false;
        yield return _boneShown;
        GivePending();

        var bone = Fossil.FossilBone.transform;
        // The item has been given by now, so if the collector dies, just the flight is cut short.
        for (float? start = null; collector.IsAlive();)
        {
            var target = collector.MovementTransform.Position;
            var distance = Vector3.Distance(bone.Position, target);
            // Leaving here first also keeps start at ArrivedWithin or more, so the division below
            // cannot be by zero.
            if (distance < ArrivedWithin) break;
            start ??= distance;
            // A frame covers a share of the remaining distance: 0.02 seconds times 3.5 is 7%, so 2
            // units become 1.86. The bone slows down as it gets closer, hence the tolerance of
            // ArrivedWithin.
            bone.Position = Vector3.Lerp(bone.Position, target, (Clock.Delta * BoneSpeed).Clamp01());
            bone.LocalScale = new(MathF.Min(distance / start.Value, 1)); // if the unit moves away, the bone must not grow
            yield return Wait.Frame;
        }
        Vanish();
    }

    void GivePending()
    {
        if (_pending is not { } find) return;
        // Cleared before the event, so that a handler that ends the state cannot cause a second
        // gift through OnExit.
        _pending = null;
        _mineResourceEventSignal.Raise(Actor, find);
    }

    IEnumerator Collapse(Vector3? hit)
    {
        var rubble = Fossil.UnStableSceneObject;
        rubble.transform.LocalPosition = new(0, 0, -0.1f);
        // Without a camera, or out of its view, the rubble is skipped. Collect does not depend on
        // it.
        if (_cameras.Required.GamePlayCamera?.Sees(rubble.transform.Position) != true) yield break;
        if (hit is { } point) rubble.transform.Position = Vector3.Lerp(rubble.transform.Position, point, 0.5f);
        rubble.SetActive(true);
        yield return Wait.Step;
        yield return Wait.Step;

        var pieces = Fossil.BrokenPieces.Keys;
        foreach (var piece in pieces) Fragments.Throw(piece);
        yield return Fragments.Vanish(pieces, secondsBefore: 1, shrinkSeconds: 2);
        rubble.SetActive(false);
    }

    void Vanish()
    {
        Actor.StopIfNot();
        Actor.transform.sceneObject.SetActive(false);
    }
}
