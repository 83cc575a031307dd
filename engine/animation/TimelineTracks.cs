namespace Engine;

/// <summary>A lane of a timeline that drives something else. What it drives can be bound at run time; unbound, it does nothing.</summary>
public abstract class TimelineTrack
{
    /// <summary>Seconds from the timeline's beginning.</summary>
    internal abstract float End { get; }

    internal abstract void Show(float time);
    /// <summary>Called when the timeline ends, stops or is disabled.</summary>
    internal abstract void Release();
}

/// <summary>Plays a clip on the object of an animator, over whatever the animator shows. The clip's events are not raised.</summary>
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

/// <summary>Makes a rig show given cameras for given spans of time, whatever their priority.</summary>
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

/// <summary>A camera, and the seconds of a timeline between which it is shown.</summary>
public sealed class TimelineShot
{
    [Authored] public RigCamera Camera = null!;
    [Authored] public float From, To;
}
