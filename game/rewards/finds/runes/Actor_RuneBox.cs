/*
 * Waits in the ground until an explosion from a unit with an inventory frees the rune, or until
 * the rune is unlocked or queued elsewhere. OnInitialize publishes two variables, which must be
 * filled in before OnBegin reads them and subscribes to the events. The explosion handler ends the
 * waiting, gives the rune or a box, and lets the actor stop once the particles have faded.
 */
namespace Blastrix;

/// <summary>
/// A rune in the ground. When it is blasted free, it is either unlocked immediately, or the player gets a rune box to open at the base.
/// </summary>
public class Actor_RuneBox : Actor
{
    /// <summary>The time for the particles to fade.</summary>
    static readonly Wait _afterglow = Wait.Seconds(3);

    /// <summary>Resolved on the collector.</summary>
    [Authored] DSGetter<IInventory> _collectedInventory = new();
    [Authored] EventField<ExplosionSignalArgs> _explosionReceived = new();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _itemBoxCollect = new();
    [Authored] AsyncEventField<ItemKeyProvider> _unlockPanelShowRequest = new();
    [Authored] ACM_PlayerCloseStateAndSceneObjectActivator _activator;
    [Authored] ParticleSystem _collectParticle;
    /// <summary>For boxes that are placed manually.</summary>
    [Authored] ItemKeyProvider? _runeItemKey;
    [Authored] ACM_MiniMapContent _miniMapContent;

    /// <summary>
    /// Published as a data set, so that whoever places this actor can set the rune between
    /// initializing and beginning.
    /// </summary>
    readonly RefVar<ItemKeyProvider> _runeKeyVariable = new();
    /// <summary>
    /// If true, the player gets a box; if false, the rune is unlocked immediately.
    /// </summary>
    readonly BoolVar _giveRuneWithChest = new();
    DS_RuneGlobalPersistent _runeGlobalPersistent = null!;
    DS_LockedItem? _lockedItem;

    public SceneObject Container => _activator.Container!;

    ItemKeyProvider Rune => _runeKeyVariable.Value;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        if (_runeItemKey is not null) _runeKeyVariable.Value = _runeItemKey;
        SetDataSet<IVar<ItemKeyProvider>>(_runeKeyVariable);
        SetDataSet(_giveRuneWithChest);
        _runeGlobalPersistent = GlobalDataSets.GetDataSet<DS_RuneGlobalPersistent>();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _lockedItem = Rune.GetDataSet<DS_LockedItem>();
        // The find is registered under the key shared by all rune boxes, not under the key of its
        // rune.
        GetDataSet<DS_TerrainSpawned>().ItemKey = DS_RuneGlobal.GlobalSingle.RuneItemBoxKey;
        _miniMapContent.MiniMapContentName = Rune.MinimizedKey;
        if (RunePrizes.IsFound(Rune))
        {
            StopIfNot();
            return;
        }
        _miniMapContent.IsActive = true;
        _lockedItem.Lock!.OnCompletedFirstTime += OnRuneUnlocked;
        _runeGlobalPersistent.AvaitingRuneUnlocks.onElementAdded += OnRuneQueued;
        _explosionReceived.Register(this, OnExplosionReceived);
        _activator.StartChecking();
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        StopWaiting();
    }

    /// <summary>
    /// The key needs no check, because the handler is attached to the lock of this rune only.
    /// </summary>
    void OnRuneUnlocked(string itemKey) => StopIfNot();

    void OnRuneQueued(string minimizedKey)
    {
        // The queue is shared by all runes, so the key must be compared here.
        if (minimizedKey == Rune.MinimizedKey) StopIfNot();
    }

    void OnExplosionReceived(EventArgs _, ExplosionSignalArgs explosion)
    {
        // A turret's missile must not destroy it, so wait for an actor with an inventory.
        if (explosion.RequestingActor?.FinalUser is not { } collector || !_collectedInventory.TryGetDataSet(collector)) return;
        // Must come before the giving. Unlocking or queuing the rune raises the events that this
        // actor listens to, and their handlers would stop it at once, before the particles have
        // faded. It also keeps a second explosion from giving the rune again.
        StopWaiting();
        _collectParticle.Play();
        StartRoutine(StopLater());

        var isPlayer = collector == _activator.PlayerBlastrix;
        // A collector other than the player gets the rune in the direct case, but without the
        // unlock and the panel, and never gets a box.
        if (!_giveRuneWithChest.Value) GiveRune(isPlayer);
        else if (isPlayer) GiveBox(collector);
    }

    void GiveRune(bool isPlayer)
    {
        _collectedInventory.Required.AddItem(Rune, 1, saveImmediately: true);
        if (!isPlayer) return;
        _lockedItem!.Lock!.Unlock();
        _unlockPanelShowRequest.TryStartSequencedEvent(null, null, Rune);
    }

    // The queue is saved in the same frame as the box that the collect control adds.
    void GiveBox(IActor collector)
    {
        // The collect event carries only the shared box key, so this entry is what records which
        // rune was found.
        _runeGlobalPersistent.AvaitingRuneUnlocks.Add(Rune.MinimizedKey);
        _runeGlobalPersistent.SaveData(null);
        _itemBoxCollect.Raise(this, new(DS_RuneGlobal.GlobalSingle.RuneItemBoxKey, 1, this, collector));
    }

    IEnumerator StopLater()
    {
        yield return _afterglow;
        StopIfNot();
    }

    /// <summary>
    /// Reverses what OnBegin set up. It runs at the collection and again when the actor stops, and
    /// also if the rune had already been found and nothing was registered, so each step must be
    /// repeatable.
    /// </summary>
    void StopWaiting()
    {
        _explosionReceived.Unregister(this, OnExplosionReceived);
        _lockedItem?.Lock!.OnCompletedFirstTime -= OnRuneUnlocked;
        _runeGlobalPersistent.AvaitingRuneUnlocks.onElementAdded -= OnRuneQueued;
        _activator.StopChecking(deactivateContainer: true, setPlayerCloseFalse: true);
        _miniMapContent.IsActive = false;
    }
}
