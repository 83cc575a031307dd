namespace Blastrix;

/// <summary>Moves a background to another height when a run starts, and back when the player comes home.</summary>
public class SetBGPositionOnRelease : Component
{
    const float Seconds = 1;

    [Authored] EventField _playerReleased = new(), _playerRebased = new();
    /// <summary>The world height during a run.</summary>
    [Authored] float _yMoveValue;
    Vector3 _startPos;

    protected override void WhenStarted() => _startPos = transform.Position;

    protected override void WhenEnabled()
    {
        _playerReleased.Register(null, OnReleased);
        _playerRebased.Register(null, OnRebased);
    }

    protected override void WhenDisabled()
    {
        _playerReleased.Unregister(null, OnReleased);
        _playerRebased.Unregister(null, OnRebased);
    }

    void OnReleased(EventArgs args) => SlideTo(_yMoveValue);
    void OnRebased(EventArgs args) => SlideTo(_startPos.Y);

    void SlideTo(float y)
    {
        Tweens.Kill(transform);
        transform.MoveYTo(y, Seconds);
    }
}
