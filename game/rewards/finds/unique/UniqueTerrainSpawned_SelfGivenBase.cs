namespace Blastrix;

/// <summary>
/// Base class for unique finds that give their items when an explosion reaches them or the unit touches them, unless they are still buried.
/// </summary>
public class UniqueTerrainSpawned_SelfGivenBase : Actor_UniqueTerrainSpawned
{
    /// <summary>The time for the particles to fade.</summary>
    static readonly Wait _afterglow = Wait.Seconds(3);

    /// <summary>Resolved on the collector.</summary>
    [Authored] DSGetter<IInventory> _collectedInventory = new();
    [Authored] EventField<ExplosionSignalArgs> _explosionReceived = new();
    [Authored] ACM_PlayerCloseStateAndSceneObjectActivator _activator;
    [Authored] Trigger2DFilter? _collectTriggerFilter;
    [Authored] ParticleSystem? _collectParticle;
    /// <summary>Gets the trigger "Collect". Must be outside the container, which is hidden immediately.</summary>
    [Authored] Animator? _animatorToPlay;
    [Authored] ItemKeyProviderCountPackArray _givenItems = new();

    DS_UniqueTerrainSpawnedGlobalPersistent _globalPersistent = null!;

    public SceneObject Container => _activator.Container!;
    public override ItemKeyProviderCountPackArray GivenItems { get => _givenItems; set => _givenItems = value; }

    protected override void OnBegin()
    {
        base.OnBegin();
        _globalPersistent = GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>();
        if (_globalPersistent.CollectedTerrainSpawns.Contains(UniqueID!))
        {
            Vanish();
            return;
        }
        _explosionReceived.Register(this, OnExplosionReceived);
        _collectTriggerFilter?.Register(OnTriggered);
        Guard.Run(static activator => activator.StartChecking(), _activator, this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopListening();
        StopAllRoutines();
        if (_collectParticle.IsAlive()) _collectParticle.sceneObject.SetActive(false);
    }

    protected virtual void OnCollectedByPlayer(ItemKeyProviderCountPackArray gain) { }

    void OnExplosionReceived(EventArgs _, ExplosionSignalArgs explosion)
    {
        if (explosion.RequestingActor is not { } requester || requester.ContainsTag(ExplosionResponseState.ShapeGeneratorTag)) return;
        if (!TryGetDataSet<ITerrainFullyRevealedProvider>(out var cover) || cover.IsRevealed()) Collect(requester.FinalUser);
    }

    void OnTriggered(Collider collider, IActor? actor)
    {
        if (actor is not null) Collect(actor.FinalUser);
    }

    void Collect(IActor collector)
    {
        // It can only be collected once, so wait for an actor with an inventory.
        if (IsBuried || !_collectedInventory.TryGetDataSet(collector)) return;
        StopListening();

        ItemKeyProviderCountPackArray gain = [.. _givenItems.SelectMany(Unpack)];
        _collectedInventory.Required.AddItem(gain.Counts, saveImmediately: true);
        _globalPersistent.AddCollectedTerrainSpawn(UniqueID!);

        _collectParticle?.sceneObject.SetActive(true);
        _collectParticle?.Play();
        _animatorToPlay?.SetTrigger("Collect");
        _activator.StopChecking(deactivateContainer: _animatorToPlay is not null, setPlayerCloseFalse: true);
        StartRoutine(VanishLater());
        if (collector == _activator.PlayerBlastrix) OnCollectedByPlayer(gain);
    }

    /// <summary>Returns the contents of a box, the item of a giver, or the item itself.</summary>
    static IEnumerable<ItemKeyProviderCountPack> Unpack(ItemKeyProviderCountPack pack)
    {
        if (pack.ItemKey.TryGetDataSet<DS_ItemBox>(out _)) return pack.OpenBoxes();
        if (!pack.ItemKey.TryGetDataSet<DS_ItemBoxGivenItem>(out var rule)) return [new(pack.ItemKey, pack.Count)];
        return rule.CanGiveItem(pack.Count) ? [rule.GetGivenItem(pack.Count)] : [];
    }

    IEnumerator VanishLater()
    {
        yield return _afterglow;
        Vanish();
    }

    void Vanish()
    {
        Container.SetActive(false);
        CheckoutFinished("Collected");
        StopIfNot();
    }

    void StopListening()
    {
        _explosionReceived.Unregister(this, OnExplosionReceived);
        _collectTriggerFilter?.Unregister(OnTriggered);
    }
}

/// <summary>Its icons fly to their counters.</summary>
public class UniqueTerrainSpawned_CurveMotionUI : UniqueTerrainSpawned_SelfGivenBase
{
    const int MinIcons = 10, MaxIcons = 20;
    const float IconScatter = 50;

    protected override void OnCollectedByPlayer(ItemKeyProviderCountPackArray gain)
    {
        foreach (var pack in gain)
            FindFlights.Burst(pack, MovementTransform, FindFlights.About(Math.Clamp(pack.Count, MinIcons, MaxIcons)), IconScatter);
    }
}

/// <summary>Its items are shown on a panel.</summary>
public class UniqueTerrainSpawned_ObtainedPanel : UniqueTerrainSpawned_SelfGivenBase
{
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedPanelEvent = new();

    protected override void OnCollectedByPlayer(ItemKeyProviderCountPackArray gain)
    {
        ItemKeyProviderCountPackArray shown = [];
        foreach (var pack in gain) shown.AddUnique(pack); // combine the coins of two boxes on one card
        _obtainedPanelEvent.Enqueue(new(shown, this, ItemObtainShowRequest.RewardHeader));
    }
}
