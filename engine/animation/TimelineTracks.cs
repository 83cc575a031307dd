namespace Engine;

/// <summary>
/// Base class for timeline tracks, which control other objects. The object can be bound at run time; an unbound track does nothing.
/// </summary>
public abstract class TimelineTrack
{
    /// <summary>In seconds from the timeline's start.</summary>
    internal abstract float End { get; }

    internal abstract void Show(float time);
    /// <summary>Called when the timeline ends, is stopped or is disabled.</summary>
    internal abstract void Release();
}

/// <summary>Plays a clip on an animator's object, on top of what the animator plays. The clip's events are not raised.</summary>
public sealed class AnimationTrack : TimelineTrack
{
    [Authored] public AnimationClip Clip = null!;
    [Authored] public Animator? Animator;

    ClipPose? _pose;
    Animator? _posed;

    internal override float End => Clip.Length;

    internal override void Show(float time)
    {
        if (!Animator.IsAlive()) return;
        if (_posed != Animator)
        {
            (_posed, _pose) = (Animator, new(Animator.sceneObject));
            _pose.Prepare(Clip);
            _pose.Capture();
        }
        _pose!.Begin();
        _pose.BeginLayer();
        _pose.Add(Clip, Math.Min(time, Clip.Length), 1);
        _pose.EndLayer();
        _pose.Write(returnsToRest: false);
    }

    internal override void Release() => (_posed, _pose) = (null, null);
}

/// <summary>Makes a rig show the given cameras at the given times, regardless of their priority.</summary>
public sealed class CameraRigTrack : TimelineTrack
{
    [Authored] public List<TimelineShot> Shots = [];
    [Authored] public CameraRig? Rig;

    RigCamera? _shown;

    internal override float End
    {
        get
        {
            var end = 0f;
            foreach (var shot in Shots) end = Math.Max(end, shot.To);
            return end;
        }
    }

    internal override void Show(float time)
    {
        Release();
        if (!Rig.IsAlive()) return;
        foreach (var shot in Shots)
            if (shot.From <= time && time < shot.To) Rig.Override = _shown = shot.Camera;
    }

    internal override void Release()
    {
        if (_shown is not null && Rig.IsAlive() && Rig.Override == _shown) Rig.Override = null;
        _shown = null;
    }
}

/// <summary>A camera, and the time span in which the timeline shows it, in seconds.</summary>
public sealed class TimelineShot
{
    [Authored] public RigCamera Camera = null!;
    [Authored] public float From, To;
}
