namespace Blastrix;

/// <summary>Digs a straight tunnel by a row of small blasts, and slides along it as it does. Comes from a pool and goes back there.</summary>
public class TerrainDigger : Actor
{
    /// <summary>From one blast to the next, in radii.</summary>
    const float Spacing = 0.75f;
    const float ScreenShake = 0.35f;

    [Authored] float _pipeBombsRadius = 1;
    [Authored] float _pipeBombsDelayPerBomb = 0.1f;
    [Authored] int _pipeBombsTextureIndex;
    [Authored] SceneObject? _damageBlueprint;
    [Authored] EventField<ExplosionSignalArgs> _explosionEventSignal = new();
    Routine? _routine;
    IGOPoolMember? _pooled;

    public bool IsDigging { get; private set; }

    protected override void OnAwake()
    {
        base.OnAwake();
        _pooled = GetComponent<IGOPoolMember>();
    }

    protected override void WhenEnabled()
    {
        InitializeIfNot();
        BeginIfNot();
    }

    protected override void WhenDisabled()
    {
        EndDigging();
        StopIfNot();
    }

    /// <summary>Does nothing while it digs already.</summary>
    /// <param name="depthMultiplier">Stretches the tunnel and the steps between the blasts, not the blasts.</param>
    /// <param name="onEnded">Called after the last blast; not if the digging is stopped.</param>
    public void StartDigging(Vector3 startPosition, Vector2 digDirection, float depth, float depthMultiplier, Action? onEnded)
    {
        if (IsDigging) return;
        StopRoutine(_routine);
        _routine = StartRoutine(Dig(startPosition, digDirection.XYZ(), depth * depthMultiplier, _pipeBombsRadius * depthMultiplier, onEnded));
    }

    public void StopDigging()
    {
        EndDigging();
        StopIfNot();
        _pooled?.ReturnToPool();
    }

    void EndDigging()
    {
        IsDigging = false;
        StopRoutine(_routine);
    }

    IEnumerator Dig(Vector3 start, Vector3 direction, float length, float pipeRadius, Action? onEnded)
    {
        IsDigging = true;
        var step = pipeRadius * Spacing;
        var count = step > 0 ? (int)(length / step) : 0;
        var timer = new Timer(_pipeBombsDelayPerBomb);
        var angle = MathF.Atan2(direction.X, -direction.Y) * HMath.RadiansToDegrees; // from straight down
        MovementTransform.Position = start;
        for (var i = 0; i < count; i++)
        {
            var (from, to) = (start + direction * (step * i), start + direction * (step * (i + 1)));
            _explosionEventSignal.Raise(null, new(from, _pipeBombsRadius, _pipeBombsTextureIndex, Color.White, angle, null, ScreenShake,
                requestingActor: this, damageBlueprint: _damageBlueprint, damage: 0));
            timer.Reset();
            while (!timer.IsFinished)
            {
                timer.Tick();
                MovementTransform.Position = Vector3.Lerp(from, to, timer.Percentage.Clamp01());
                yield return null;
            }
        }
        IsDigging = false;
        onEnded?.Invoke();
        _pooled?.ReturnToPool();
    }
}
