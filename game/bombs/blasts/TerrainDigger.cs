namespace Blastrix;

/// <summary>Digs a straight tunnel with a row of small blasts, and moves along it. Pooled.</summary>
public class TerrainDigger : Actor
{
    /// <summary>The distance between two blasts, in blast radii.</summary>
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

    /// <summary>
    /// Whether the rock is too hard for the bomb that uses the digger, which makes the tunnel short. It never is for a bomb that lays
    /// charges, because they explode with their full radius.
    /// </summary>
    public bool IsTooHard(Vector3 position) => UserActor is { } user && user.TryGetService<IBlastrixBombExplodeService>(out var bomb)
        && !user.TryGetService<ISubBombSpawnerService>(out _)
        && bomb.GetRadiusMultiplierAtDepth(position) < DS_PlayerLogic.LeastRadiusShare;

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

    /// <summary>Does nothing if it is already digging.</summary>
    /// <param name="depthMultiplier">Scales the length of the tunnel and the distance between the blasts, but not their size.</param>
    /// <param name="onEnded">Called after the last blast. Not called if the digging is stopped.</param>
    public void StartDigging(Vector3 startPosition, Vector2 digDirection, float depth, float depthMultiplier, Action? onEnded)
    {
        if (IsDigging) return;
        StopRoutine(_routine);
        _routine =
            StartRoutine(Dig(startPosition, digDirection.XYZ(), depth * depthMultiplier, _pipeBombsRadius * depthMultiplier, onEnded));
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
        var angle = MathF.Atan2(direction.X, -direction.Y) * HMath.RadiansToDegrees; // 0 is straight down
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
