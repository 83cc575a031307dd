namespace Blastrix;

/// <summary>Plays the clips of a jointed figure by name, on the <see cref="AnimationPlayer"/> beside it.</summary>
public class SkeletonAnimation : Component
{
    const float DefaultMix = 0.15f;

    [Authored] Dictionary<string, AnimationClip> _clips = [];

    readonly Dictionary<string, ClipState> _states = [];
    AnimationPlayer? _player;

    /// <summary>Raised with the name of each event that a clip passes.</summary>
    public event Action<string>? Event;

    AnimationPlayer Player => _player ??= GetComponent<AnimationPlayer>()!;

    /// <summary>The name of the current clip; empty if none is playing. Setting another name loops that clip.</summary>
    public string AnimationName
    {
        get => Player.Layer(0).Current is { IsPlaying: true } current ? current.Key : "";
        set
        {
            if (AnimationName != value) SetAnimation(value, isLooping: true);
        }
    }

    /// <summary>Plays a clip from its start, or from its end if the speed is negative.</summary>
    public AnimationState SetAnimation(string clip, bool isLooping, float speed = 1, float mixDuration = DefaultMix)
    {
        if (!_states.TryGetValue(clip, out var state))
        {
            if (!_clips.TryGetValue(clip, out var asset)) throw new KeyNotFoundException($"{transform.Root.name} has no clip \"{clip}\".");
            _states[clip] = state = new(asset) { Key = clip, OnEvent = eventName => Event?.Invoke(eventName) };
        }
        state.Mode = isLooping ? ClipMode.Loop : ClipMode.Once;
        state.Speed = speed;
        return Player.Play(state, mixDuration);
    }
}

/// <summary>Plays the sounds of a figure's clips at the figure's position.</summary>
public class ClipSounds : Component
{
    public void PlaySound(AudioClip sound) => PlaySoundExtension.Play(sound, transform.Position, 1);
}
