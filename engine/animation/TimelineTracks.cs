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

    ClipPose? pose;
    Animator? posed;

    internal override float End => Clip.Length;

    internal override void Show(float time)
    {
        if (!Animator.IsAlive()) return;
        if (posed != Animator)
        {
            (posed, pose) = (Animator, new(Animator.sceneObject));
            pose.Prepare(Clip);
            pose.Capture();
        }
        pose!.Begin();
        pose.BeginLayer();
        pose.Add(Clip, Math.Min(time, Clip.Length), 1);
        pose.EndLayer();
        pose.Write(returnsToRest: false);
    }

    internal override void Release() => (posed, pose) = (null, null);
}

/// <summary>Makes a rig show the given cameras at the given times, regardless of their priority.</summary>
public sealed class CameraRigTrack : TimelineTrack
{
    [Authored] public List<TimelineShot> Shots = [];
    [Authored] public CameraRig? Rig;

    RigCamera? shown;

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
            if (shot.From <= time && time < shot.To) Rig.Override = shown = shot.Camera;
    }

    internal override void Release()
    {
        if (shown is not null && Rig.IsAlive() && Rig.Override == shown) Rig.Override = null;
        shown = null;
    }
}

/// <summary>A camera, and the time span in which the timeline shows it, in seconds.</summary>
public sealed class TimelineShot
{
    [Authored] public RigCamera Camera = null!;
    [Authored] public float From, To;
}
