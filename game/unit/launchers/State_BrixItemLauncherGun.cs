namespace Blastrix;

/// <summary>A launcher that fires a burst of projectiles. A burst costs one item and counts as one use.</summary>
public class State_BrixItemLauncherGun : State_BrixItemLauncher
{
    /// <summary>Seconds between the initial push and the initial delay.</summary>
    const float PushSeconds = 0.5f;

    [Authored, Resolved] DSGetter<DS_BlastrixUsableItemLauncherGun> _gunDataset = new();
    [Authored, Resolved] DSVarGetter<BombAttributes> _bombAttributes = new();
    [Authored] EventField<CameraRigImpulseArgs> _cameraImpulseEvent = new();
    [Authored, Resolved] DSGetter<IRigidbodyDataset2D> _playerPhysics = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    Routine? _burst;

    public DS_BlastrixUsableItemLauncherGun Gun => _gunDataset.Required;
    public int IterationCount => _bombAttributes.Value.ProjectileCount;

    Body UnitBody => _playerPhysics.Required.Rigidbody!;
    /// <summary>A burst continues after this state has exited, but ends when the unit can no longer fire.</summary>
    bool CanGoOn => Actor.IsRunning && Actor.FinalUser.IsRunning && PlayerExplosionController.TryGetDataSet(Actor);

    protected override void OnEnter()
    {
        base.OnEnter();
        // The launcher may be selected again during its last burst.
        Gun.IsShooting = _burst is { IsEnded: false };
    }

    protected override bool Fire()
    {
        if (!TryStartFire()) return false;
        _burst = StartRoutine(FireRoutine());
        return true;
    }

    bool TryStartFire()
    {
        var item = _itemKey.Value;
        if (Gun.IsShooting || !PlayerExplosionController.TryGetDataSet(Actor)) return false;
        if (!PlayerExplosionController.Required.IsExplosionCapableWithUsable(item, bypassCooldown: false)) return false;
        if (!item.GetDataSet<DS_BlastrixUsableItem>().ConsumeOnUse) return true;
        if (Inventory.Required.GetItemCount(item) < 1) return false;
        Inventory.Required.RemoveItem(item, 1, saveImmediately: false);
        return true;
    }

    IEnumerator FireRoutine()
    {
        Gun.IsShooting = true;
        if (Gun.BlastrixInitialVelocity != default)
        {
            UnitBody.SetVelocity(Gun.BlastrixInitialVelocity);
            yield return Wait.Seconds(PushSeconds);
        }
        yield return Wait.Seconds(Gun.InitialDelay);
        var blueprint = _itemKey.Value.GetDataSet<DS_BlastrixUsableItem>().UsedObject!;
        yield return IterationRoutine(blueprint);

        Gun.OnGunEnded?.Invoke();
        if (CanGoOn)
            PlayerExplosionController.Required.NotifyUsableItemUsage(new()
            {
                UseRequestedBombBlueprint = blueprint,
                Direction = LauncherDataset.GunDirection,
                Requester = Actor,
                UsingBlastrix = Actor.FinalUser,
                UsedBombItemKeyProvider = _itemKey.Value,
            });
        Gun.IsShooting = false;
    }

    protected virtual IEnumerator IterationRoutine(SceneObject blueprint)
    {
        for (var shot = 0; shot < IterationCount && CanGoOn; shot++)
        {
            if (Gun.CameraImpulseStrength > 0) _cameraImpulseEvent.Raise(Actor, new(Gun.CameraImpulseStrength));
            LauncherDataset.PlayAnimation();
            SetRandomizedOriginAndDirection(out var direction, out var origin);
            Gun.OnShootWillStartWithDirection?.Invoke(direction);
            ShootOnDirection(direction, origin, blueprint);
            if (Gun.ReverseForce > float.Epsilon)
                UnitBody.AddForce(-direction.XY() * (Gun.ReverseForce + Gun.ReverseForceModification), ForceMode.Impulse);
            Gun.OnShootEnded?.Invoke(direction);
            if (shot + 1 < IterationCount) yield return Wait.Seconds(Gun.IterationDelay);
        }
    }

    protected virtual void SetRandomizedOriginAndDirection(out Vector3 direction, out Vector3 origin)
    {
        (direction, origin) = (LauncherDataset.GunDirection, LauncherDataset.GunEndPoint.Position);
        GunShots.Scatter(ref direction, ref origin, Gun.SpawnPositionRandomness, Gun.DirectionRandomness);
    }

    protected virtual void ShootOnDirection(Vector3 direction, Vector3 origin, SceneObject blueprint)
    {
        var projectile = GOPool!.Retrieve(blueprint, origin, GunShots.Facing(direction))!.GetComponent<Actor>()!;
        projectile.UserActor = Actor;
        projectile.InitializeIfNot();
        projectile.GetDataSet<IVar<ItemKeyProvider>>().Value = _itemKey.Value;
        PlayerExplosionController.Required.SetUsableItemInstanceProperties(direction.XY(), projectile);
        OnBeforeBegin(projectile);

        var unit = BlastrixDataset.Required;
        FiredActorInstance = unit.ActiveUsableInstance = projectile;
        projectile.onActorCancelOrFinish += FiredInstanceActiveChanged;
        projectile.BeginIfNot();
        unit.LastUsableItemUseTime = Clock.NowExact;
        unit.onBlastrixSpawnedUsableItem?.Invoke(projectile);
    }
}

/// <summary>Settings for the bursts of a gun: rate, scatter and recoil.</summary>
public class DS_BlastrixUsableItemLauncherGun : DataSet
{
    /// <summary>The maximum sideways shift of a shot. With 0, there is no randomness at all.</summary>
    public float SpawnPositionRandomness;
    /// <summary>The maximum relative change of the shot's length.</summary>
    public float DirectionRandomness;
    public float CameraImpulseStrength;
    /// <summary>The recoil impulse of each shot.</summary>
    public float ReverseForce;
    /// <summary>The velocity that the unit gets at the start of a burst, unless it is zero.</summary>
    public Vector2 BlastrixInitialVelocity;
    public float InitialDelay;
    public float IterationDelay;
    /// <summary>Called before and after each shot, with the shot's vector.</summary>
    [RunTime] public Action<Vector3>? OnShootWillStartWithDirection, OnShootEnded;
    [RunTime] public Action? OnGunEnded;

    /// <summary>Added to the recoil by the unit that has the gun.</summary>
    public float ReverseForceModification { get; set; }
    public bool IsShooting { get; set; }
}

public class MNF_BlastrixUsableItemLauncherGun : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixUsableItemLauncherGun> _gunDisplayDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _gunDisplayDataset.InstallField(actor);
}
