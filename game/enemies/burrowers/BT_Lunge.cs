namespace Blastrix;

/// <summary>An attack of a wavy mover: it winds up on the spot, then darts to where the player was at the start of the wind-up.</summary>
public class BT_Lunge : WavyTask
{
    [Authored] GenericKey _attackingTag;
    /// <summary>Gets the trigger "Attack" at the start of the wind-up.</summary>
    [Authored] Animator _animator;
    [Authored] float _windUp = 0.8f;
    [Authored] float _speed = 8;
    [Authored] float _longestWay = 1.8f;
    [Authored] float _biteRadius = 0.5f;

    IActor _owner = null!;
    Vector3 _goal;
    float _startTime, _usualSpeed;
    bool _isDarting, _isOver, _hasBitten;

    protected override void WhenStarted()
    {
        base.WhenStarted();
        (_owner, _usualSpeed, _startTime) = (this.Owner()!, _mover.MoveSpeed, Clock.Now + _windUp);
        _isDarting = _isOver = _hasBitten = false;
        if (_player is null) return;
        _goal = _own.Position
            + _own.Position.DirectionTo(_player.Position) * MathF.Min(Vector3.Distance(_own.Position, _player.Position), _longestWay);
        _owner.AddTag(_attackingTag.ID);
        _animator.SetTrigger("Attack");
    }

    protected override TaskResult Tick()
    {
        if (!_player.IsAlive()) return TaskResult.Failure;
        if (Clock.Now < _startTime) return TaskResult.Running;
        if (!_isDarting) Dart();
        if (!_hasBitten && Vector2.Distance(_own.Position.XY(), _player.Position.XY()) < _biteRadius) Bite();
        return _isOver ? TaskResult.Success : TaskResult.Running;
    }

    protected override void WhenEnded()
    {
        base.WhenEnded();
        _mover.MoveSpeed = _usualSpeed;
        if (_owner.HasTag(_attackingTag)) _owner.RemoveTag(_attackingTag.ID);
    }

    protected override void OnReachedDestination() => _isOver = true;

    void Dart()
    {
        (_isDarting, _mover.MoveSpeed) = (true, _speed);
        _mover.ConfigureWave(0, 0);
        _mover.MoveToDestination(_goal);
    }

    void Bite()
    {
        _hasBitten = true;
        var damager = _owner.GetDataSet<DamagerDataset>();
        BRIXPlayerHelper_Blastrix.BlastrixActor!.Damage(_owner, _owner, damager.DamageBlueprint!, damager.Damage);
    }
}
