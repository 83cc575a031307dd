namespace Blastrix;

/// <summary>
/// Draws a wavy line from the unit to this object. The line straightens as the unit comes near, and stays off once the unit has arrived.
/// </summary>
public class State_PlayerGuideLine : MonoStateComponent
{
    const float ShortestLine = 0.1f;

    [Authored] GenericKey _playerGroupTag;
    [Authored] LineRenderer _lineRenderer;
    [Authored] float _showDelay, _disableDistance;
    /// <summary>The number of points; at least 2.</summary>
    [Authored] int _lineSegments = 50;
    [Authored] float _updateInterval = 0.05f;
    /// <summary>The line starts this far from the unit.</summary>
    [Authored] float _playerRadiusOffset = 1;
    [Authored] float _maxWaveAmplitude = 1, _waveFrequency = 2, _straighteningDistance = 3;
    [Authored] float _zValue;

    Vector3[] _pathPoints = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Guide(ActorUtility.GetGlobalList(_playerGroupTag.ID)?.FirstOrDefault()));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _lineRenderer.enabled = false;
    }

    IEnumerator Guide(IActor? player)
    {
        var interval = Wait.Seconds(_updateInterval);
        yield return Wait.Seconds(_showDelay);
        _pathPoints = new Vector3[_lineSegments];
        while (_lineRenderer.enabled = player.IsAlive() && TryDraw(player.MovementTransform.Position)) yield return interval;
    }

    bool TryDraw(Vector3 unit)
    {
        var goal = transform.Position;
        var (distance, start) = (Vector3.Distance(unit, goal), unit + unit.DirectionTo(goal) * _playerRadiusOffset);
        if (distance <= _disableDistance || Vector3.Distance(start, goal) <= ShortestLine) return false;

        var along = start.XY().DirectionTo(goal.XY());
        var side = new Vector3(along.Y, -along.X, 0) * (distance / _straighteningDistance).Clamp01() * _maxWaveAmplitude;
        for (var i = 0; i < _pathPoints.Length; i++)
        {
            var share = i / (_pathPoints.Length - 1f);
            _pathPoints[i] = (Vector3.Lerp(start, goal, share) + side * MathF.Sin(share * _waveFrequency * MathF.Tau)).WithZ(_zValue);
        }
        _lineRenderer.SetPoints(_pathPoints);
        return true;
    }
}
