namespace Engine;

/// <summary>How the length of a fade is meant.</summary>
public enum FadeMode
{
    Seconds,
    /// <summary>As a share of what is going to play.</summary>
    ShareOfLength,
}

/// <summary>
/// States that share out what is seen by their weights, laid over the layers below. One plays; those before it fade out.
/// </summary>
public sealed class AnimationLayer
{
    readonly List<AnimationState> states = [];
    readonly bool isGround;

    /// <param name="isGround">Nothing lies below that its first state could fade in from.</param>
    internal AnimationLayer(bool isGround) => this.isGround = isGround;

    /// <summary>How far it covers the layers below, from 0 to 1.</summary>
    public float Weight { get; set => field = Math.Clamp(value, 0, 1); } = 1;

    /// <summary>What it may move; all if there is none.</summary>
    public BodyMask? Mask { get; set; }

    /// <summary>What was played last, also when it has ended.</summary>
    public AnimationState? Current { get; private set; }

    internal List<AnimationState> States => states;

    /// <summary>Takes in a state that has no say yet.</summary>
    public AnimationState Add(AnimationState state)
    {
        if (state.Layer == this) return state;
        state.Layer?.states.Remove(state);
        state.Stop();
        state.Layer = this;
        states.Add(state);
        return state;
    }

    /// <summary>
    /// Plays from the beginning, even what is playing already, and fades out all others. A layer that has been faded out is
    /// seen again.
    /// </summary>
    public AnimationState Play(AnimationState state, float fade = 0, FadeMode mode = FadeMode.Seconds)
    {
        Add(state);
        if (Weight == 0)
        {
            foreach (var other in states) other.Stop();
            Weight = 1;
        }
        var isFirst = isGround && !states.Exists(static other => other.Weight > 0);
        var seconds = isFirst ? 0 : mode == FadeMode.Seconds ? fade : fade * state.Length;
        foreach (var other in states)
            if (other != state) other.Leave(seconds);
        state.Restart();
        state.Fade(1, seconds);
        Current = state;
        return state;
    }

    internal void Advance(float seconds)
    {
        foreach (var state in states) state.Advance(seconds);
    }

    internal void Sample(ClipPose pose)
    {
        if (Weight == 0) return;
        pose.BeginLayer(Mask);
        foreach (var state in states)
            if (state.Weight > 0) state.Sample(pose, state.Weight);
        pose.EndLayer(Weight);
    }

    internal void Tell(SceneObject root)
    {
        // Who hears of it may play and add others.
        for (var i = 0; i < states.Count; i++) states[i].Tell(root);
    }

    internal void AddMotion(ref Vector3 way, ref Vector3 turn)
    {
        foreach (var state in states)
            if (state.EffectiveWeight is > 0 and var weight && state.Motion is var motion)
            {
                way += motion.Way * weight;
                turn += motion.Turn * weight;
            }
    }
}

/// <summary>A part of a body that a layer moves: the named objects and all below them, written as paths from the player's object.</summary>
public sealed class BodyMask : DataAsset
{
    [Authored] List<string> _parts = [];

    public List<string> Parts => _parts;

    internal bool Contains(Transform root, Transform part)
    {
        foreach (var path in _parts)
            if (root.Find(path) is { } top && part.IsChildOf(top)) return true;
        return false;
    }
}
