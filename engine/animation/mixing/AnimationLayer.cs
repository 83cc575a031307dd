namespace Engine;

/// <summary>The unit of a fade's length.</summary>
public enum FadeMode
{
    Seconds,
    /// <summary>As a share of the length of the state that fades in.</summary>
    ShareOfLength,
}

/// <summary>
/// A set of states that are blended by their weights and applied over the lower layers. One state plays while the previous ones fade out.
/// </summary>
public sealed class AnimationLayer
{
    readonly List<AnimationState> _states = [];
    readonly bool _isGround;

    /// <param name="isGround">True for the lowest layer, where the first state has nothing to fade in from.</param>
    internal AnimationLayer(bool isGround) => _isGround = isGround;

    /// <summary>How far the layer covers the lower ones, from 0 to 1.</summary>
    public float Weight { get; set => field = Math.Clamp(value, 0, 1); } = 1;

    /// <summary>A factor for the speeds of its states. Fades are not affected.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>The parts that the layer can animate; null for all.</summary>
    public BodyMask? Mask { get; set; }

    /// <summary>The state that was played last, even if it has ended.</summary>
    public AnimationState? Current { get; private set; }

    internal List<AnimationState> States => _states;

    /// <summary>Adds a state with weight 0.</summary>
    public AnimationState Add(AnimationState state)
    {
        if (state.Layer == this) return state;
        state.Layer?._states.Remove(state);
        state.Stop();
        state.Layer = this;
        _states.Add(state);
        return state;
    }

    /// <summary>
    /// Plays the state from the start, even if it is already playing, and fades out all others. A layer that was faded out becomes visible
    /// again.
    /// </summary>
    public AnimationState Play(AnimationState state, float fade = 0, FadeMode mode = FadeMode.Seconds)
    {
        Add(state);
        if (Weight == 0)
        {
            foreach (var other in _states) other.Stop();
            Weight = 1;
        }
        var isFirst = _isGround && !_states.Exists(static other => other.Weight > 0);
        var seconds = isFirst ? 0 : mode == FadeMode.Seconds ? fade : fade * state.Length;
        foreach (var other in _states)
            if (other != state) other.Leave(seconds);
        state.Restart();
        state.Fade(1, seconds);
        Current = state;
        return state;
    }

    internal void Advance(float seconds)
    {
        foreach (var state in _states) state.Advance(seconds);
    }

    internal void Sample(ClipPose pose)
    {
        if (Weight == 0) return;
        pose.BeginLayer(Mask);
        foreach (var state in _states)
            if (state.Weight > 0) state.Sample(pose, state.Weight);
        pose.EndLayer(Weight);
    }

    internal void Tell(SceneObject root)
    {
        // A listener may add states, so loop by index.
        for (var i = 0; i < _states.Count; i++) _states[i].Tell(root);
    }

    internal void AddMotion(ref Vector3 way, ref Vector3 turn)
    {
        foreach (var state in _states)
            if (state.EffectiveWeight is > 0 and var weight && state.Motion is var motion)
            {
                way += motion.Way * weight;
                turn += motion.Turn * weight;
            }
    }
}

/// <summary>
/// The part of a figure that a layer animates: the named objects and everything below them, as paths from the player's object.
/// </summary>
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
