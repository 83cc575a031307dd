namespace Engine;

/// <summary>
/// Plays clips and mixers from code, on layers, with a fade between them. The <see cref="Animator"/> on the same object writes the result
/// over its own states.
/// </summary>
/// <remarks>
/// Disabling or deactivating it pauses the states, and they continue when it is enabled again. A state that is played in the meantime
/// starts then.
/// </remarks>
public sealed class AnimationPlayer : Component
{
    readonly List<AnimationLayer> _layers = [];
    Animator? _animator;

    /// <summary>The animator that writes the poses. It is added if the object has none.</summary>
    public Animator Animator => _animator ??= GetComponent<Animator>() ?? sceneObject.AddComponent<Animator>();

    internal List<AnimationLayer> Layers => _layers;

    /// <summary>Returns the layer with this index; 0 is the lowest.</summary>
    public AnimationLayer Layer(int index)
    {
        while (_layers.Count <= index) _layers.Add(new(isGround: _layers.Count == 0 && Animator.Graph is null));
        return _layers[index];
    }

    /// <summary>Returns the state that was played or added with this key; null if there is none.</summary>
    public AnimationState? Find(string key)
    {
        foreach (var layer in _layers)
            foreach (var state in layer.States)
                if (state.Key == key) return state;
        return null;
    }

    public AnimationState Play(ITransition transition, int layer = 0)
    {
        var state = Play(Find(transition.Key) ?? transition.CreateState(), transition.Fade, transition.FadeMode, layer);
        transition.Apply(state);
        return state;
    }

    public AnimationState Play(AnimationClip clip, float fade = 0, FadeMode mode = FadeMode.Seconds, int layer = 0) =>
        Play(Find(clip.name) ?? new ClipState(clip), fade, mode, layer);

    public AnimationState Play(AnimationState state, float fade = 0, FadeMode mode = FadeMode.Seconds, int layer = 0)
    {
        Layer(layer).Play(state, fade, mode);
        if (state.Weight > 0) Animator.Show();
        return state;
    }

    /// <summary>Stops all states; the object returns to its own pose.</summary>
    public void Stop()
    {
        foreach (var layer in _layers)
            foreach (var state in layer.States) state.Stop();
    }

    protected internal override void WhenCreated() => Animator.Player = this;
}
