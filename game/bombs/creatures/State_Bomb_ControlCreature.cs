using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>
/// Lets the player steer a worm while the unit waits. When the worm dies, the camera moves from bomb to bomb that it has placed and
/// explodes them one by one. Connected bombs are armed together instead, and the player triggers them.
/// </summary>
public class State_Bomb_ControlCreature : State_CreatureBomb
{
    const string RequestID = "BombWormControlAbleState";
    /// <summary>How many steps ahead it checks for walls.</summary>
    const float StepsAhead = 3;
    const float SecondsAfterLastBomb = 0.5f;
    const int FramesBeforeArming = 5;

    [Authored, Resolved] DSVarGetter<Bounds> _worldBounds = new();
    [Authored] EventField _enableExplodeBombsButton = new();
    /// <summary>In units per second at full input.</summary>
    [Authored] float _movementSpeed = 4;
    [Authored] bool _placingConnectedBombs;
    /// <summary>Seconds that the camera takes to reach the next bomb.</summary>
    [Authored] float _bombExplosionDelay = 0.25f;
    [Authored] Transform _tempFollowTarget;
    /// <summary>Taken over from the worm, which returns to its pool before they explode.</summary>
    readonly List<IActor> _placedBombs = [];
    IActor? _activeCreature;

    protected override void OnEnter()
    {
        base.OnEnter();
        _activeCreature = null;
        if (!TakeControl())
        {
            Actor.CheckoutFinished(RequestID);
            return;
        }
        Lease.Freeze(RequestID);
        _activeCreature = Release(UnitBody.Position.XYZ(), Quaternion.Identity);
        _routine = StartRoutine(Steer(_activeCreature));
    }

    protected override void OnExit()
    {
        base.OnExit();
        DS_CreatureSpawner.Discard(_placedBombs);
    }

    protected override void CreatureLifeEnded(IActor worm)
    {
        StopRoutine(_routine);
        TakeBombsOver();
        _routine = StartRoutine(_placingConnectedBombs ? InitializeConnectedBombs() : BombExplosionRoutine());
    }

    protected override void OnControlLost() => ExplodeNow();

    /// <summary>Explodes all bombs at once and returns the unit to the player.</summary>
    void ExplodeNow()
    {
        TakeBombsOver();
        BeginAllBombs();
        EndBomb();
    }

    IEnumerator Steer(IActor worm)
    {
        var (creature, bomb, bounds) = (worm.GetDataSet<DS_BlastrixCreature>(), worm.GetDataSet<DS_Bomb>(), _worldBounds.Value);
        var world = new Rect(bounds.Min.XY(), bounds.Extents.XY() * 2);
        creature.Face(Bomb.SpawnedDirection.XY());
        Lease.Follow(creature.Head);
        while (true)
        {
            if (UnitInput.HasDirectionalInput) Move(creature, bomb, world);
            yield return Wait.Frame;
        }
    }

    void Move(DS_BlastrixCreature creature, DS_Bomb bomb, Rect world)
    {
        var (head, direction) = (creature.Head.Position, UnitInput.InputDirection.XYZ());
        var step = UnitInput.Input * Clock.Delta * _movementSpeed;
        if (Raycast(head, direction, step * StepsAhead, KnownLayers.Environment, KnownLayers.BoundWalls)) return;
        if (!world.Contains((head + direction * step * StepsAhead).XY())) return;
        // Hard rock slows the worm by the same factor by which it shrinks its bites.
        if (RaycastPhysicsInteractables(head, direction, step) is { IsHit: true } hit)
            step *= bomb.GetRadiusMultiplierAtDepth(hit.Point.XYZ(), BlastrixPower);
        creature.Head.Position += direction * step;
        creature.Face(direction.XY());
    }

    void TakeBombsOver()
    {
        if (_activeCreature is null) return;
        var laid = _activeCreature.GetDataSet<DS_BlastrixCreature>().PlacedUnExplodedBombs;
        foreach (var bomb in laid) bomb.UserActor = Actor;
        _placedBombs.AddRange(laid);
        laid.Clear();
        _activeCreature = null;
    }

    IEnumerator BombExplosionRoutine()
    {
        _tempFollowTarget.Position = UnitBody.Position.XYZ();
        Lease.Follow(_tempFollowTarget);
        while (_placedBombs is [var bomb, ..])
        {
            var start = _tempFollowTarget.Position;
            for (var timer = new Timer(_bombExplosionDelay); timer.IsRunning; timer.Tick())
            {
                _tempFollowTarget.Position = Vector3.Lerp(start, bomb.MovementTransform.Position, timer.Percentage);
                yield return Wait.Frame;
            }
            _placedBombs.RemoveAt(0);
            bomb.BeginIfNot();
        }
        yield return Wait.Seconds(SecondsAfterLastBomb);
        EndBomb();
    }

    IEnumerator InitializeConnectedBombs()
    {
        for (var i = 0; i < FramesBeforeArming; i++) yield return Wait.Frame;
        BeginAllBombs();
        _enableExplodeBombsButton.Raise(Actor);
        EndBomb();
    }

    void BeginAllBombs()
    {
        IActor[] bombs = [.. _placedBombs];
        _placedBombs.Clear();
        foreach (var bomb in bombs) bomb.BeginIfNot();
    }

    void EndBomb()
    {
        Lease.RestartInput();
        Finish();
    }
}
