/*
 * Hands out default bombs when a blast takes health from the stack, and lets the stack fill up
 * between visits. OnBegin settles the health, the base class reports a real change through OnHit,
 * and OnHit plays the effects and calls Refill. Health doubles as the number of hits left, which
 * ShowHitsLeft turns into the visible object. ACM_CountHits supports this by reducing each loss to
 * one point.
 */
namespace Blastrix;

/// <summary>Gives default bombs at each hit. It is full again if enough time has passed since the last visit.</summary>
public class Actor_MazeBombStack : MazeBreakable
{
    const float RegrowSeconds = 45;

    /// <summary>The first is visible at a health of 1, the second at 2, and so on.</summary>
    [Authored] SceneObject[] _healthIndexSceneObjects = [];
    [Authored] ParticleSystem _hitParticleDirectional;

    float _lastCollectTime = float.NegativeInfinity;

    /// <summary>Half of the missing bombs, but at least a fifth of a full load.</summary>
    public static int RefillAmount(int fullLoad, int held) => Math.Max(fullLoad / 5, (fullLoad - held) / 2);

    protected override void OnBegin()
    {
        // Runs before the base call, which shows the stable object by health and then listens for
        // changes. The time counts from the last hit: after 50 seconds the stack is full, after 30
        // it keeps the health it had. The initial negative infinity makes the first visit start
        // full.
        if (Clock.Now - _lastCollectTime > RegrowSeconds) Health.Current = Health.CurrentMax;
        base.OnBegin();
        ShowHitsLeft();
    }

    protected override void OnStop()
    {
        base.OnStop();
        _hitParticleDirectional.sceneObject.SetActive(false);
        _stable.SetActive(false);
    }

    protected override void OnHealthChanged(IActor? actor, float oldHealth, float health)
    {
        base.OnHealthChanged(actor, oldHealth, health);
        ShowHitsLeft();
    }

    protected override void OnHit(AttributeModificationArgs hit, int push)
    {
        _lastCollectTime = Clock.Now;
        _hitParticleDirectional.transform.Rotation = Rotations.AboutZ(45 * push);
        Play(_hitParticleDirectional);
        PlayHit();
        Punch(Vector3.UnitX * push / 5, vibrato: 15, elasticity: 0.5f, mostGrowth: 0.075f);
        if (hit.RequesterFinalUser is { } user) Refill(user);
    }

    void ShowHitsLeft()
    {
        // At a health of 3 just index 2 is shown; at 0 nothing is.
        foreach (var (index, look) in _healthIndexSceneObjects.Index()) look.SetActive(Health.Current.RoundToInt() == index + 1);
    }

    void Refill(IActor user)
    {
        if (!user.TryGetDataSet<IInventory>(out var inventory) || user.TryGetDataSet<DS_Blastrix>() is not { DefaultBomb: { } bomb } unit)
            return;
        // With a full load of 10, holding 4 gives max(2, 3) = 3. Holding 10 still gives 2, so the
        // count may pass the full load. Loads below 5 can give 0.
        var amount = RefillAmount(unit.DefaultBombProvider!.GetDataSet<DS_DefaultBombProvider>().DefaultBombCount,
            inventory.GetItemCount(bomb));
        inventory.AddItem(bomb, amount, saveImmediately: false);
        // Other users get their bombs without the flying items.
        if (user != BRIXPlayerHelper_Blastrix.BlastrixActor) return;
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            MovementArgs = new()
            {
                SpawnTransform = transform, InitialDelay = 0.1f, SplineType = CurveMotionSplineType.CurvedIfFlyingUpwardOtherwiseUShaped
            },
            ItemFlowArgs = new()
            {
                GivenItems = [new(DS_BlastrixCurrencyProvider.DefaultBombKey, amount)], SpawnCountRange = new(5, 8),
                SpawnPositionRandomnessForAxises = new(100),
            },
        });
    }
}

/// <summary>Makes every hit take one point of health, whatever the bomb.</summary>
public class ACM_CountHits : ActorBehaviour, IAttributeModificationModifier
{
    protected override void OnRegisterActor()
    {
        base.OnRegisterActor();
        Actor.GetDataSet<IAttributeModificationHandler>().AttributeModificationModifiers.Add(this);
    }

    protected override void OnUnregisterActor() =>
        Actor.TryGetDataSet<IAttributeModificationHandler>()?.AttributeModificationModifiers.Remove(this);

    /// <summary>
    /// A loss of 30 becomes -1; healing becomes 0.
    /// </summary>
    public void Modify(AttributeModificationArgs args) => args.ModifyValue(args.Modification < 0 ? -1 : 0, this);
}
