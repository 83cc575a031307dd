/*
 * Holds two ways to reward the unit for a killed bug. State_TreasureBug_Died runs two routines
 * side by side: PayOut throws the prizes one by one, while Burst swaps the living figure for
 * flying body parts. They share _prizesLeft, and Burst stops the actor only when it reaches 0. If
 * the state is left early, OnExit throws what remains. State_TreasureBug_SpawnPrizeLegacy instead
 * sends a single prize to a random point in the rock.
 */
namespace Blastrix;

/// <summary>Bursts the bug, throws its prizes towards the unit, and stops the bug afterwards.</summary>
public class State_TreasureBug_Died : TreasureBugState
{
    const int PrizeCount = 10, FramesBetweenPrizes = 5;
    const float FlightTime = 1, ShrinkTime = 0.25f;

    /// <summary>
    /// ThrowPrize alone lowers _prizesLeft, so the routines, OnExit and WhenQuitting can't pay a
    /// prize twice. The share is an integer division: a reward of 57 gives 10 prizes of 5 coins.
    /// </summary>
    int _prizesLeft, _coinsPerPrize;

    protected override void OnEnter()
    {
        base.OnEnter();
        (_prizesLeft, _coinsPerPrize) = (PrizeCount, GetCoinReward() / PrizeCount);
        StartRoutine(PayOut());
        StartRoutine(Burst());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        while (_prizesLeft > 0 && !Actor.IsBeingDestroyed && BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive()) ThrowPrize();
    }

    // The bug counts as caught, but prizes that are thrown now would never reach the unit.
    protected override void WhenQuitting()
    {
        while (IsRunning && _prizesLeft > 0) ThrowPrize().GetDataSet<ICollectableItem>().Collect(null);
    }

    /// <summary>The price of the unit's cheapest next upgrade.</summary>
    public int GetCoinReward() => BRIXPlayerHelper_Upgrade.MinCoinCostOfAllAttributeUpgrades;

    IEnumerator PayOut()
    {
        while (_prizesLeft > 0)
        {
            ThrowPrize();
            // The first prize comes at once and the tenth 45 frames later.
            for (var i = 0; i < FramesBetweenPrizes; i++) yield return Wait.Frame;
        }
    }

    IActor ThrowPrize()
    {
        _prizesLeft--;
        // The prize appears at the unit's own position, not at the bug's, and flies upwards within
        // 30 degrees of vertical.
        var prize = Objects.Clone(TreasureBug.PrizeBlueprint, BRIXPlayerHelper_Blastrix.MovementTransform.Position, Quaternion.Identity);
        var actor = prize.GetComponent<IActor>()!;
        actor.InitializeIfNot();
        var given = actor.GetDataSet<DS_GivenItem>();
        // Keeps the item key and replaces only the amount. This is done after initializing and
        // before beginning, so the prize starts with its final count.
        given.CountPack = new(given.CountPack.ItemKey, _coinsPerPrize);
        actor.BeginIfNot();
        prize.GetComponent<Body>()?.Velocity = Vector2.UnitY.Rotate(Chance.Range(-30, 30)) * Chance.Range(5, 10);
        return actor;
    }

    IEnumerator Burst()
    {
        var bug = TreasureBug;
        bug.DieParticle.SetActive(true);
        foreach (var alive in bug.AliveSceneObjects) alive.SetActive(false);
        foreach (var part in bug.DeadBodyParts)
        {
            part.sceneObject.SetActive(true);
            // Parts to the right of the bug's centre fly right and the others left, so the body
            // bursts outwards.
            var side = part.transform.Position.X >= Position.X ? 1 : -1;
            part.Velocity = new Vector2(side * Chance.Range(0.3f, 0.6f), Chance.Range(0.75f, 1f)) * bug.BodyPartsThrowForce;
        }
        yield return Wait.Seconds(FlightTime);
        foreach (var part in bug.DeadBodyParts) part.transform.ScaleTo(0, ShrinkTime);
        yield return Wait.Seconds(ShrinkTime);
        while (_prizesLeft > 0) yield return Wait.Frame;
        bug.DieParticle.SetActive(false);
        // Comes last because stopping the actor ends this state, and State_TreasureBug_Spawn
        // destroys the bug in response.
        Actor.StopIfNot();
    }
}

/// <summary>An alternative reward: one prize is thrown into the rock below the bug, where it has to be dug out.</summary>
[Toolkit]
public class State_TreasureBug_SpawnPrizeLegacy : TreasureBugState
{
    const float FlightTime = 1, PrizeZ = -0.05f;
    static readonly int _rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored] Ease _throwEase;
    [Authored] SceneObject _drillerGO;
    [Authored] SceneObject _explosionEffect;
    [Authored] float _gridDrawOffset;
    [Authored] int _gridRowCount;
    [Authored] int _gridColumnCount;
    [Authored] float _gridCellSize;

    protected override void OnEnter()
    {
        base.OnEnter();
        _drillerGO.SetActive(false);
        Objects.Clone(_explosionEffect, _drillerGO.transform.Position, Quaternion.Identity);
        var origin = _drillerGO.transform.Position.XY() - new Vector2(0, _gridDrawOffset);
        var target = PointsInRock(origin).ToList().GetRandom(origin);

        var prize = Objects.Clone(TreasureBug.PrizeBlueprint, Actor.MovementTransform.Position, Quaternion.Identity)
            .GetComponent<IActor>()!;
        prize.InitializeIfNot();
        // Read before shrinking, as it is the size to which the prize grows back during its
        // flight.
        var scale = prize.transform.LocalScale;
        prize.transform.LocalScale = scale / 3;
        prize.transform.ScaleTo(scale, FlightTime);
        // The prize begins only on landing, so it is not yet running while it flies.
        prize.transform.MoveTo(new Vector3(target, PrizeZ), FlightTime).Eased(_throwEase).Then(prize.BeginIfNot);
    }

    /// <summary>
    /// Yields the grid points that lie inside a rock collider, row by row downwards from the
    /// origin. The halves are integers, so 4 and 5 columns both run from -2 to 2. With a cell size
    /// of 0.5, row 2 and column -1 lie at (-0.5, -1) from the origin.
    /// </summary>
    IEnumerable<Vector2> PointsInRock(Vector2 origin)
    {
        for (var row = 0; row < _gridRowCount; row++)
            for (var column = -_gridColumnCount / 2; column <= _gridColumnCount / 2; column++)
            {
                var point = origin + new Vector2(column, -row) * _gridCellSize;
                if (Physics.OverlapPoint(point, new QueryFilter(_rock, WithTriggers: false)) is not null) yield return point;
            }
    }
}
