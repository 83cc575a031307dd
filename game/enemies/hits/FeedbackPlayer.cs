namespace Blastrix;

/// <summary>
/// Plays a list of small effects together, such as a squash, a shake and a sound. Disabling it resets those still running.
/// </summary>
public class FeedbackPlayer : Component
{
    [Authored] List<FeedbackStep> _steps = [];

    public List<FeedbackStep> Steps => _steps;

    protected override void WhenTicked()
    {
        foreach (var step in _steps) step.Tick();
    }

    protected override void WhenDisabled()
    {
        foreach (var step in _steps) step.Stop();
    }

    public void Play()
    {
        if (!IsActiveAndEnabled) return;
        foreach (var step in _steps)
            if (step.IsActive) step.Play(this);
    }
}

public abstract class FeedbackStep
{
    public bool IsActive = true;

    public abstract void Play(FeedbackPlayer player);
    public virtual void Tick() { }
    public virtual void Stop() { }
}

/// <summary>Squashes a transform, which then springs back. The target can be set for each play.</summary>
public class SquashStep : FeedbackStep
{
    public Transform? Target;
    public float Duration = 0.3f;
    /// <summary>The share of its height that it loses.</summary>
    public float Amount = 0.25f;

    readonly List<(Transform Target, Vector3 Scale, float Start)> _running = [];

    public override void Play(FeedbackPlayer player)
    {
        if (!Target.IsAlive()) return;
        for (var i = _running.Count - 1; i >= 0; i--)
            if (_running[i].Target == Target) End(i);
        _running.Add((Target, Target.LocalScale, Clock.Now));
    }

    public override void Tick()
    {
        for (var i = _running.Count - 1; i >= 0; i--)
        {
            var (target, scale, start) = _running[i];
            var share = (Clock.Now - start) / Duration;
            var height = 1 - Amount * (1 - share) * MathF.Cos(share * 1.5f * MathF.Tau);
            if (share >= 1 || !target.IsAlive()) End(i);
            else target.LocalScale = scale * new Vector3(1 / height, height, 1);
        }
    }

    public override void Stop()
    {
        while (_running.Count > 0) End(0);
    }

    void End(int index)
    {
        if (_running[index].Target.IsAlive()) _running[index].Target.LocalScale = _running[index].Scale;
        _running.RemoveAt(index);
    }
}

/// <summary>Shakes the camera once or for some time.</summary>
public class CameraImpulseStep : FeedbackStep
{
    const float Interval = 0.12f;

    public float AmplitudeGain = 1;
    public float SustainTime;
    /// <summary>The camera's movement at a gain of 1.</summary>
    public float Strength = 0.15f;

    float _endTime, _nextTime = float.PositiveInfinity;

    public override void Play(FeedbackPlayer player)
    {
        _endTime = Clock.Now + SustainTime;
        Shake();
    }

    public override void Tick()
    {
        if (Clock.Now >= _nextTime && Clock.Now < _endTime) Shake();
    }

    public override void Stop() => _endTime = 0;

    void Shake()
    {
        _nextTime = Clock.Now + Interval;
        if (AmplitudeGain == 0 || Camera.Main is not { } camera) return;
        var direction = Vector2.UnitY.Rotate(Chance.Cosmetic.Next(360));
        CameraImpulse.Raise(camera.transform.Position, (direction * (AmplitudeGain * Strength)).XYZ());
    }
}

/// <summary>Freezes the game for a moment.</summary>
public class FreezeFrameStep : FeedbackStep
{
    public float Duration = 0.05f;

    float? _endTime;

    public override void Play(FeedbackPlayer player)
    {
        _endTime = Clock.RealNow + Duration;
        TimeScaleRequests.Set(this, 0);
    }

    public override void Tick()
    {
        if (Clock.RealNow >= _endTime) Stop();
    }

    public override void Stop()
    {
        _endTime = null;
        TimeScaleRequests.Release(this);
    }
}

/// <summary>Flashes a renderer and its children.</summary>
public class FlashStep : FeedbackStep
{
    public Renderer Renderer;

    public override void Play(FeedbackPlayer player) => BrixEnemyFeedbackHelper.Instance?.MaterialFlickToWhite(Renderer);
}

/// <summary>
/// Plays a clip on top of the figure's other clips. It should only move joints that no other clip moves, and end at rest.
/// </summary>
public class ClipStep : FeedbackStep
{
    public AnimationPlayer Player;
    public AnimationClip Clip;

    public override void Play(FeedbackPlayer player) => Player.Play(Clip, layer: 1);
}
