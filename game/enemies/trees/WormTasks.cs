/*
 * Drives a wavy mover relative to the first actor in the player group. WavyTask looks up mover and
 * player when a task starts, and forwards the mover's arrival event to the task until it ends. One
 * task makes a single move away. The worm's attack has two phases, flank and charge, and arrival
 * means something different in each, so _reachedFlank decides how the event is read.
 */
namespace Blastrix;

/// <summary>Base class for tasks that move a wavy mover relative to the player.</summary>
public abstract class WavyTask : BehaviourTask
{
    [Authored] GenericKey _playerGroupTag;
    protected ACM_WavyMovement _mover = null!;
    protected Transform _own = null!;
    protected Transform? _player;

    protected override void WhenStarted()
    {
        _mover = Tree.GetComponent<ACM_WavyMovement>()!;
        _own = this.Owner()!.MovementTransform;
        // An empty group gives null, so each subclass has to check _player before planning a move.
        _player = ActorUtility.GetOrCreateActorGroupList(_playerGroupTag.ID).MainList is [var first, ..] ? first.MovementTransform : null;
        _mover.OnReachedDestination += OnReachedDestination;
    }

    protected override void WhenEnded()
    {
        // Unsubscribed before stopping, so nothing that StopMovement raises can reach a task that
        // has ended.
        _mover.OnReachedDestination -= OnReachedDestination;
        _mover.StopMovement();
    }

    protected abstract void OnReachedDestination();
}

/// <summary>Moves away to a distance from the player, on its current side.</summary>
public class BT_WavyMovementRunAwayFromPlayer : WavyTask
{
    [Authored] float _runAwayDistance = 10;
    [Authored] float _randomYVariation = 2;
    bool _isReached;

    protected override void WhenStarted()
    {
        base.WhenStarted();
        _isReached = false;
        if (_player?.Position is not { } player) return;
        // With the player at x 4 and a distance of 10, an enemy at 6 goes to 14. One at 4 or less
        // goes to -6.
        var x = player.X + (_own.Position.X > player.X ? _runAwayDistance : -_runAwayDistance);
        _mover.MoveToDestination(new(x, player.Y + Chance.Range(-_randomYVariation, _randomYVariation), _own.Position.Z));
    }

    protected override TaskResult Tick() => _isReached ? TaskResult.Success : TaskResult.Running;
    protected override void OnReachedDestination() => _isReached = true;
}

/// <summary>Moves to the player's flank in a wave, then charges straight, with a short pause close to the player.</summary>
public class BT_WormAttackToTarget : WavyTask
{
    /// <summary>If the flank has moved further than this, the path is planned again.</summary>
    const float ReplanDistance = 1;

    [Authored] float _circleRadius = 5;
    [Authored] float _angleRange = 60;
    [Authored] float _slowDownDistance = 3;
    [Authored] float _slowDownPercentage = 0.5f;
    [Authored] float _slowDownDuration = 1.5f;
    [Authored] float _endReachDistance = 0.5f;
    /// <summary>Enabled during the attack.</summary>
    public Shared<CircleCollider> DamageCollider = new();

    Vector3 _flankingOffset, _flankingPosition;
    bool _reachedFlank, _reachedPlayer, _hasSlowedDown;
    float _slowDownTimer;
    float? _speedBeforeSlowDown;

    /// <summary>
    /// Takes the worm's own Z, so a difference in depth neither triggers a new plan nor delays
    /// arrival.
    /// </summary>
    Vector3 WantedFlank => (_player!.Position + _flankingOffset).WithZ(_own.Position.Z);

    protected override void WhenStarted()
    {
        base.WhenStarted();
        DamageCollider.In(Tree).Value?.enabled = true;
        _reachedFlank = _reachedPlayer = _hasSlowedDown = false;
        if (_player is null) return;
        // Picks an angle around the player on the worm's side. With a range of 60 that is -30 to
        // 30 on the right, and 150 to 210 on the left.
        var angle = (_own.Position.X > _player.Position.X ? 0 : 180) + Chance.Range(-_angleRange / 2, _angleRange / 2);
        _flankingOffset = new Vector2(_circleRadius, 0).Rotate(angle).XYZ();
        _mover.MoveToDestination(_flankingPosition = WantedFlank);
    }

    protected override TaskResult Tick()
    {
        if (!_player.IsAlive()) return TaskResult.Failure;
        if (_reachedPlayer) return TaskResult.Success;
        if (_reachedFlank) Charge(_player.Position);
        else Flank();
        return TaskResult.Running;
    }

    protected override void WhenEnded()
    {
        DamageCollider.In(Tree).Value?.enabled = false;
        base.WhenEnded();
        // Needed when the task ends during the slowdown, or the mover would keep the reduced
        // speed.
        RestoreSpeed();
    }

    protected override void OnReachedDestination()
    {
        // The first arrival ends the flank and starts the charge; the second ends the attack.
        // Flank also calls this itself once the worm is near enough, without waiting for the
        // mover.
        if (_reachedFlank) _reachedPlayer = true;
        else if (_player.IsAlive())
        {
            _reachedFlank = true;
            _mover.ConfigureWave(0, 0);
            _mover.MoveToDestination(_player.Position);
        }
    }

    void Flank()
    {
        if (Vector3.Distance(WantedFlank, _flankingPosition) > ReplanDistance) _mover.MoveToDestination(_flankingPosition = WantedFlank);
        if (Vector3.Distance(_own.Position, _flankingPosition) <= _endReachDistance) OnReachedDestination();
    }

    void Charge(Vector3 player)
    {
        // Aims again each tick, so the charge follows a moving player.
        _mover.MoveToDestination(player);
        var distance = Vector3.Distance(_own.Position, player);
        if (distance <= _endReachDistance) _reachedPlayer = true;
        // Happens once per attack, because _hasSlowedDown stays set. With the defaults, a speed of
        // 4 drops to 2 for 1.5 seconds.
        if (distance <= _slowDownDistance && !_hasSlowedDown)
        {
            (_hasSlowedDown, _speedBeforeSlowDown, _slowDownTimer) = (true, _mover.MoveSpeed, _slowDownDuration);
            _mover.MoveSpeed *= _slowDownPercentage;
        }
        if (_hasSlowedDown && (_slowDownTimer -= Clock.Delta) <= 0) RestoreSpeed();
    }

    void RestoreSpeed()
    {
        // Clearing the saved speed makes further calls do nothing, which matters because Charge
        // calls this each tick after the timer has run out.
        if (_speedBeforeSlowDown is { } speed) _mover.MoveSpeed = speed;
        _speedBeforeSlowDown = null;
    }
}
