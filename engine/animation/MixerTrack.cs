namespace Engine;

/// <summary>A time span of a <see cref="MixerTrack{TClip}"/>. Its weight is 1 inside, and fades from and to 0 at its ends.</summary>
public abstract class TimelineClip
{
    /// <summary>In seconds from the timeline's start.</summary>
    [Authored] public float From, To;
    [Authored] public float FadeIn, FadeOut;

    public float WeightAt(float time) => time < From || time >= To ? 0 : Math.Min(Ramp(time - From, FadeIn), Ramp(To - time, FadeOut));

    static float Ramp(float seconds, float fade) => seconds >= fade ? 1 : seconds / fade;
}

/// <summary>Applies the clips of a track during one run of its timeline.</summary>
public interface ITrackMixer<in TClip>
{
    /// <summary>Called every frame with all clips and their weights, even if all weights are 0.</summary>
    void ProcessFrame(IReadOnlyList<TClip> clips, ReadOnlySpan<float> weights);
    /// <summary>Called once when the timeline ends, is stopped or is disabled.</summary>
    void OnPlayableDestroy();
}

/// <summary>Base class for a game's own kinds of tracks.</summary>
public abstract class MixerTrack<TClip> : TimelineTrack where TClip : TimelineClip
{
    [Authored] public List<TClip> Clips = [];

    ITrackMixer<TClip>? _mixer;

    internal override float End
    {
        get
        {
            var end = 0f;
            foreach (var clip in Clips) end = Math.Max(end, clip.To);
            return end;
        }
    }

    protected abstract ITrackMixer<TClip> CreateTrackMixer();

    internal override void Show(float time)
    {
        Span<float> weights = stackalloc float[Clips.Count];
        for (var i = 0; i < weights.Length; i++) weights[i] = Clips[i].WeightAt(time);
        (_mixer ??= CreateTrackMixer()).ProcessFrame(Clips, weights);
    }

    internal override void Release()
    {
        _mixer?.OnPlayableDestroy();
        _mixer = null;
    }
}
