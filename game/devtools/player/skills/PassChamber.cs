namespace Blastrix;

/// <summary>
/// Goes from a chamber's gallery through its gate, defeats the enemies inside, and leaves by the teleporter or the hatch.
/// </summary>
sealed class PassChamber : FightEnemies
{
    // All relative to the middle of the chamber's floor.
    const float RoofHeight = 7.4f, GalleryHeight = 11, FloorThickness = 1.2f, HallHalfWidth = 9;
    static readonly Vector2 _gate = new(0, 7), _hatch = new(4, -0.6f);

    static readonly int _floors =
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Environment, BrixLayersHelper.KnownLayers.BoundWalls);

    /// <summary>From this height in the hall, the unit sticks to the ceiling while it steers.</summary>
    const float CeilingHeight = 4;
    /// <summary>The depth at which the Power is too weak can be this far above the floor of a gallery.</summary>
    const float ReachBelowLine = 2;
    const float Patience = 3;
    const float Glance = 0.1f, Burst = 2.5f, Tap = 0.2f, CoolDown = 0.6f, GunRange = 13;

    Vector2 _lastPlace;
    float _lastMove;

    public override bool IsDue => PlayerStatus.IsInRun && Chamber is { } chamber
        && (IsInside(chamber) || Round.Ending is null && PlayerStatus.Depth < PlayerStatus.TooWeakDepth + ReachBelowLine
            && chamber.GetComponentInChildren<ACM_AttackLayerGate>() is not { IsAbilityMissing: true });

    /// <summary>The chamber whose gallery or hall the unit is in.</summary>
    public static IActor? Chamber => InterLayerDropShadowArea.All.List
        .Select(area => area.GetComponentInParent<IActor>())
        .FirstOrDefault(chamber => chamber?.GetComponent<ACM_AttackLayerFogControl>() is not null
            && (IsInside(chamber) || PlaceIn(chamber).Y is >= RoofHeight and < GalleryHeight));

    static bool IsHurt => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<INumericAttribute>() is var health
        && health.Current < health.CurrentMax * 0.7f;
    static IAbilityUserService Abilities => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IAbilityUserService>();
    static ItemKeyProvider Hook => Assets.Find<ItemKeyProvider>("HookAbility")!;

    public override async Task Act()
    {
        if (Chamber is not { } chamber) return;
        Player.Mine.Look();
        var origin = chamber.transform.Position.XY();
        Player.Mine.Forget(origin + _gate);
        Player.Mine.Forget(origin + _hatch);
        var foe = Enemies.FirstOrDefault(enemy => IsInHall(enemy.MovementTransform.Position.XY() - origin));

        if (Hands.CanPush("EnterChamber")) await Hands.Push("EnterChamber");
        else if (!IsInside(chamber)) await RollTo(origin.X + _gate.X);
        else if (Running<State_ManLauncher>(chamber) is { } gun) await Shoot(foe, FiresOnRelease(gun) ? Tap : Burst);
        else if (Abilities.IsAbilityActive(Hook)) await FireHookUpwards();
        else if (PlaceIn(chamber).Y > CeilingHeight && !Physics.Raycast(PlayerStatus.Position, -Vector2.UnitY, 1, _floors)) await LetGo();
        else if (IsHurt && chamber.GetComponentInChildren<Actor_AttributeModificationArea>() is { } pad)
            await Repair(pad.transform.Position.X);
        else if (foe is not null) await Strike(foe);
        else if (Running<State_FinishOnTouch>(chamber) is { } latch) await ReachLatch(latch.transform.Position.X);
        else if (chamber.GetComponentInChildren<Actor_HookAbilityUnlock>() is { IsRunning: true } find)
            await RollTo(find.GetComponentInChildren<Trigger2DFilter>(includeInactive: true)!.transform.Position.X);
        else if (Objects.FindAll<Actor_CollectableItem>()
            .Find(item => !item.IsCollected && IsInHall(item.transform.Position.XY() - origin)) is { } purse)
            await RollTo(purse.transform.Position.X);
        else if (chamber.GetDataSet<DS_InterLayer>().IsAttackRunning) await RollTo(origin.X);
        else await RollTo(chamber.GetComponentInChildren<BlastrixTeleporter>()?.transform.Position.X ?? origin.X + _hatch.X);
    }

    static Vector2 PlaceIn(IActor chamber) => PlayerStatus.Position - chamber.transform.Position.XY();
    static bool IsInside(IActor chamber) => IsInHall(PlaceIn(chamber));
    static bool IsInHall(Vector2 place) => Math.Abs(place.X) < HallHalfWidth && place.Y is > -FloorThickness and < RoofHeight;

    static T? Running<T>(IActor chamber) where T : MonoStateComponent =>
        chamber.sceneObject.GetComponentsInChildren<T>().FirstOrDefault(state => state.IsRunning);

    async Task LetGo()
    {
        Hands.Steer(Vector2.Zero);
        await Hands.Wait(0.4f);
    }

    async Task RollTo(float x)
    {
        var place = PlayerStatus.Position;
        var way = Math.Abs(x - place.X) > 0.3f ? new Vector2(Math.Sign(x - place.X), 0) : Vector2.Zero;
        if (way == Vector2.Zero || Vector2.Distance(place, _lastPlace) > 0.5f) (_lastPlace, _lastMove) = (place, Clock.RealNow);
        if (Clock.RealNow < _lastMove + Patience)
        {
            Hands.Steer(way);
            await Hands.Wait(Glance);
            return;
        }
        // Something has fallen into its way.
        _lastMove = Clock.RealNow;
        await Player.Legs.Blast(MineMemory.CellOf(place + way));
    }

    // The pad works on entry, so a unit that is already on it has to leave first.
    async Task Repair(float x)
    {
        if (Math.Abs(x - PlayerStatus.Position.X) < 0.4f)
        {
            Hands.Steer(-Vector2.UnitX);
            await Hands.Wait(0.5f);
        }
        await RollTo(x);
        await Hands.Tap(Key.Space);
    }

    static bool FiresOnRelease(State_ManLauncher gun) => gun.Platform.GetComponent<IActor>()!.GetDataSet<IVar<ItemKeyProvider>>().Value.name
        is "DefenceShotgun" or "DefenceDrones";

    async Task Shoot(IActor? foe, float hold)
    {
        Hands.Steer(Vector2.Zero);
        await Hands.Wait(CoolDown);
        if (foe is null || !foe.IsAlive() || WayTo(foe).Length() > GunRange) return;
        Hands.Steer(Vector2.UnitX);
        await Hands.Wait(hold);
        Hands.Steer(Vector2.Zero);
    }

    async Task ReachLatch(float x)
    {
        if (Math.Abs(x - PlayerStatus.Position.X) < 0.6f && Abilities.CanUseAbility(Hook)) await Hands.Tap(Key.Digit2);
        else await RollTo(x);
    }

    async Task FireHookUpwards()
    {
        Hands.Steer(Vector2.UnitY);
        await Hands.Wait(0.5f);
        Hands.Steer(Vector2.Zero);
        await Hands.WaitUntil(() => !Abilities.IsAbilityActive(Hook), 3);
    }
}
