/*
 * Lets blasts open a tomb, throws its fragments and the unit aside, and makes a collectable grow
 * out of it. When health falls to zero the base class calls Break, which starts Reveal, and Reveal
 * begins the collectable once it is fully grown. Collecting it stores _uniqueID in the persistent
 * data, which OnBegin reads to choose between a closed and an opened tomb. OnStop undoes a reveal
 * at whatever step it has reached.
 */
namespace Blastrix;

/// <summary>Breaks open and reveals a collectable. It is closed again on each visit until the collectable has been taken.</summary>
public class Actor_MazeTomb : MazeFracturing
{
    const float PushReach = 2, PushImpulse = 10, RevealDelay = 0.5f, RevealSeconds = 0.75f;

    [Authored] EventField<IActor> _tombBroken = new();
    [Authored] ParticleSystem _hitParticleLeft, _hitParticleRight, _breakParticle;
    [Authored] AudioClip _rewardSound;
    [Authored] Actor_CollectableItem _collectableItem;

    readonly List<Collider> _colliders = [];
    DS_UniqueTerrainSpawnedGlobalPersistent _spawnedTerrain = null!;
    Vector3 _collectableInitialScale;
    string _uniqueID = "";

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _collectableInitialScale = _collectableItem.transform.LocalScale;
        _spawnedTerrain = GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>();
        // This is also the saved key: if either ID changes, an emptied tomb counts as closed
        // again.
        _uniqueID = CategoryID is null ? ActorID : $"{CategoryID}_{ActorID}";
    }

    protected override void OnBegin()
    {
        // Set before the base call starts listening, so a health of 0 hides the closed tomb
        // without calling Break.
        Health.Current = _spawnedTerrain.CollectedTerrainSpawns.Contains(_uniqueID) ? 0 : Health.CurrentMax;
        base.OnBegin();
        _collectableItem.OnCollected += OnCollected;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _collectableItem.OnCollected -= OnCollected;
        // The base call has already stopped Reveal, so it cannot begin the item again after this.
        _collectableItem.StopIfNot();
        Tweens.Kill(_collectableItem.transform);
        foreach (var part in (Component[])[_collectableItem, _hitParticleLeft, _hitParticleRight, _breakParticle])
            part.sceneObject.SetActive(false);
        _stable.SetActive(false);
    }

    protected override void OnHit(AttributeModificationArgs hit, int push)
    {
        Play(push > 0 ? _hitParticleRight : _hitParticleLeft);
        PlayHit();
        Punch(Vector3.UnitX * push / 5, vibrato: 15, elasticity: 0.5f);
    }

    protected override void Break()
    {
        base.Break();
        Play(_breakParticle);
        // Must follow the base call, which zeroes the velocities. Pieces fly away from the local
        // origin at a speed of 2 to 5.
        foreach (var piece in Pieces)
            piece.Transform.GetComponent<Body>()!.Velocity =
                Vector3.Zero.DirectionTo(piece.Transform.LocalPosition).XY() * Chance.Range(2f, 5f);
        PushUnitAway();
        // Started after the base call, which stops all routines.
        StartRoutine(Reveal());
        _tombBroken.Raise(this, this);
    }

    void PushUnitAway()
    {
        Physics.OverlapCircle(transform.Position.XY(), PushReach, BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Player),
            _colliders);
        // Distinct gives a body with several colliders a single push. It goes 45 degrees upwards
        // and away from the tomb, about 7.07 on each axis; a body at exactly the same X goes left.
        foreach (var body in _colliders.Select(collider => collider.Body).OfType<Body>().Distinct())
            body.AddForce(Vector2.Normalize(new(body.Position.X > transform.Position.X ? 1 : -1, 1)) * PushImpulse, ForceMode.Impulse);
    }

    IEnumerator Reveal()
    {
        _collectableItem.UserActor = this;
        _collectableItem.transform.LocalScale = Vector3.Zero;
        _collectableItem.sceneObject.SetActive(true);
        _collectableItem.transform.ScaleTo(_collectableInitialScale, RevealSeconds).Eased(Ease.OutBack).Delayed(RevealDelay);
        // The item cannot be collected through this routine until 1.25 seconds have passed and it
        // has its full size.
        yield return Wait.Seconds(RevealDelay + RevealSeconds);

        PlaySoundExtension.Play(_rewardSound, _collectableItem.transform.Position, 1);
        _collectableItem.InitializeIfNot();
        _collectableItem.BeginIfNot();
        // If the unit is already touching it, there is no further trigger event.
        if (_collectableItem.TriggerArea.TriggeredActors.Count > 0) _collectableItem.Collect(null);
        yield return StartRoutine(ClearPieces());
    }

    void OnCollected(ICollectableItem item) => _spawnedTerrain.AddCollectedTerrainSpawn(_uniqueID);
}
