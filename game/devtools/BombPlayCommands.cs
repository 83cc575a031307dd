namespace Blastrix;

/// <summary>Play script commands for testing bombs.</summary>
public static class BombPlayCommands
{
    const int Stock = 50;
    const float PocketRadius = 1.5f;

    /// <summary>All special bombs and default bombs.</summary>
    public static IEnumerable<ItemKeyProvider> AllBombs => ItemsOf("Bombs").Union(ItemsOf("DefaultBombs").Select(BombOf));

    /// <summary>All bombs, sub-bombs and creatures that are running.</summary>
    public static List<Actor> LiveBombs =>
        Objects.FindAll<Actor>().FindAll(actor => actor.IsRunning && actor.TryGetDataSet<DS_Bomb>() is not null);

    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull() ?? throw new FormatException("there is no unit yet.");

    /// <summary>Gives the player a bomb at an upgrade level and selects it.</summary>
    [PlayCommand("bomb")]
    public static void Select(ItemKeyProvider bomb, int level = 0)
    {
        var unit = Unit.GetDataSet<DS_Blastrix>();
        if (ItemsOf("DefaultBombs").FirstOrDefault(provider => BombOf(provider) == bomb) is { } provider)
            GlobalServices.GetService<IPlayerDefaultBombService>().SelectedDefaultBombProvider = provider;
        if (bomb.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrades))
            upgrades.SetUpgradeLevel(Unit.GetDataSet<IInventory>(), level, saveInventory: false);
        Unlock(bomb);
        Unit.GetDataSet<IInventory>().SetItemCount(bomb, Stock, saveImmediately: false);
        unit.SelectedBombKey = bomb;
    }

    /// <summary>Unlocks a bomb without announcing it in a panel.</summary>
    public static void Unlock(ItemKeyProvider bomb)
    {
        if (bomb.GetDataSet<DS_LockedItem>() is not { IsUnlocked: false, Lock: { } bombLock }) return;
        // Restarting a lock removes its listeners.
        bombLock.Stop();
        bombLock.Start(bomb.Key);
        bombLock.Unlock();
    }

    /// <summary>Waits until no bomb is running.</summary>
    [PlayCommand("calm")]
    static bool IsCalm() => LiveBombs.Count == 0;

    /// <summary>Closes all holes of the map, and moves the ore from the cargo back into the ground.</summary>
    [PlayCommand("regrow")]
    public static void Regrow()
    {
        EventRegistry<ResetMapRequestArgs>.Raise("ResetMap", default);
        GlobalDataSets.GetDataSet<IInventory>("CollectedItems").RemoveAll(saveImmediately: false);
        Unit.GetDataSet<IBlastrixAttributeProvider>().ResourceCargoAttribute!.SetCurrentMaximum();
    }

    /// <summary>Moves the unit into the rock and digs a hollow there, which takes a few frames.</summary>
    [PlayCommand("pocket")]
    static void Pocket(float x, float y) => StaticUpdater.StartStaticRoutine(HollowOut(new(x, y)));

    /// <summary>Shows a camera, at the unit by default.</summary>
    [PlayCommand("camera")]
    static void ShowCamera(GenericKey camera, float x = float.NaN, float y = float.NaN)
    {
        EventRegistry<CameraChangeArgs>.Raise("ChangeCamera", new(camera, 0, 0));
        var target = float.IsNaN(y) ? Unit.MovementTransform : new SceneObject("CameraTarget").transform;
        if (!float.IsNaN(y)) target.Position = new(x, y, 0);
        EventRegistry<FollowTargetChangeArgs>.Raise("ChangeFollowTarget", new(target, 0, 0));
    }

    static IEnumerator HollowOut(Vector2 place)
    {
        var movement = Unit.GetDataSet<IBlastrixMovementController>();
        movement.RequestFreezeMovement(nameof(Pocket), resetVelocity: true);
        Unit.MovementTransform.Position = place.XYZ();
        // The tile becomes active once the unit is in it.
        yield return Wait.Seconds(0.2f);
        var isHollow = false;
        EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest",
            new(place.XYZ(), PocketRadius, 0, Color.White, 0, _ => isHollow = true, shakeScreen: 0, isUrgent: true, giveScore: false));
        while (!isHollow) yield return null;
        movement.RequestUnFreezeMovement(nameof(Pocket));
    }

    static IEnumerable<ItemKeyProvider> ItemsOf(string list) =>
        Assets.Find<ItemRepresentationList>(list)!.Pairs.Select(pair => pair.KeyProvider!);
    static ItemKeyProvider BombOf(ItemKeyProvider provider) => provider.GetDataSet<DS_DefaultBombProvider>().UsedBombKey;
}
