namespace Engine;

/// <summary>
/// Plays clips and mixers that code chooses, on layers, each fading over from the one before. What is seen of them is
/// written by the <see cref="Animator"/> on the same object, over that one's own states.
/// </summary>
/// <remarks>
/// Disabled, or inactive through any parent, its time stands still; what plays goes on when it is enabled again, and what
/// is played meanwhile begins then.
/// </remarks>
public sealed class AnimationPlayer : Component
{
    readonly List<AnimationLayer> layers = [];
    Animator? animator;

    /// <summary>The one that writes the poses; it is made if the object has none.</summary>
    public Animator Animator => animator ??= GetComponent<Animator>() ?? sceneObject.AddComponent<Animator>();

    internal List<AnimationLayer> Layers => layers;

    /// <summary>The layer of that number, the lowest being 0.</summary>
    public AnimationLayer Layer(int index)
    {
        while (layers.Count <= index) layers.Add(new(isGround: layers.Count == 0 && Animator.Graph is null));
        return layers[index];
    }

    /// <summary>What has been played or added under the key; null if there is nothing.</summary>
    public AnimationState? Find(string key)
    {
        foreach (var layer in layers)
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

    /// <summary>Ends all that plays; the object returns to its own pose.</summary>
    public void Stop()
    {
        foreach (var layer in layers)
            foreach (var state in layer.States) state.Stop();
    }

    protected internal override void WhenCreated() => Animator.Player = this;
}
