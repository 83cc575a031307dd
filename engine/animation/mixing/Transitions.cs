namespace Engine;

/// <summary>What to play and how to fade to it. It is authored in place or as an asset.</summary>
public interface ITransition
{
    /// <summary>The key by which players find the state when it is played again.</summary>
    string Key { get; }
    float Fade { get; }
    FadeMode FadeMode { get; }

    AnimationState CreateState();
    /// <summary>Applies the authored settings to a state that has just started.</summary>
    void Apply(AnimationState state);
}

public abstract class Transition : ITransition
{
    [Authored] string _key = "";
    [Authored] float _fade = 0.25f;
    [Authored] FadeMode _fadeMode;
    [Authored] float _speed = 1;

    string? _ownKey;

    /// <summary>By default, the names of the clips.</summary>
    public string Key { get => _key.Length > 0 ? _key : _ownKey ??= string.Join('+', ClipNames); set => _key = value; }
    public float Fade { get => _fade; set => _fade = value; }
    public FadeMode FadeMode { get => _fadeMode; set => _fadeMode = value; }
    public float Speed { get => _speed; set => _speed = value; }

    private protected abstract IEnumerable<string> ClipNames { get; }
    private protected abstract AnimationState NewState();

    public AnimationState CreateState()
    {
        var state = NewState();
        state.Key = Key;
        Apply(state);
        return state;
    }

    public void Apply(AnimationState state) => state.Speed = _speed;
}

public sealed class ClipTransition : Transition
{
    [Authored] AnimationClip _clip = null!;

    public AnimationClip Clip { get => _clip; set => _clip = value; }

    private protected override IEnumerable<string> ClipNames => [_clip.name];
    private protected override AnimationState NewState() => new ClipState(_clip);
}

/// <summary>Plays clips that are blended by one number.</summary>
public sealed class LineMixTransition : Transition
{
    [Authored] List<MixPoint<float>> _clips = [];

    public List<MixPoint<float>> Clips => _clips;

    private protected override IEnumerable<string> ClipNames => _clips.Select(point => point.Clip.name);
    private protected override AnimationState NewState() => new LineMixer(_clips);
}

/// <summary>Plays clips that are blended by two numbers.</summary>
public sealed class PlaneMixTransition : Transition
{
    [Authored] List<MixPoint<Vector2>> _clips = [];

    public List<MixPoint<Vector2>> Clips => _clips;

    private protected override IEnumerable<string> ClipNames => _clips.Select(point => point.Clip.name);
    private protected override AnimationState NewState() => new PlaneMixer(_clips);
}

/// <summary>A transition that several objects can share. Its file contains the transition's own fields.</summary>
public abstract class TransitionAsset<T> : DataAsset, ITransition where T : Transition, new()
{
    [Inlined, Authored] T _transition = new();

    public T Transition => _transition;

    public string Key => _transition.Key;
    public float Fade => _transition.Fade;
    public FadeMode FadeMode => _transition.FadeMode;
    public AnimationState CreateState() => _transition.CreateState();
    public void Apply(AnimationState state) => _transition.Apply(state);
}

public sealed class ClipTransitionAsset : TransitionAsset<ClipTransition>;
public sealed class LineMixTransitionAsset : TransitionAsset<LineMixTransition>;
public sealed class PlaneMixTransitionAsset : TransitionAsset<PlaneMixTransition>;
