namespace Engine;

/// <summary>A span of a <see cref="MixerTrack{TClip}"/>. Its weight is 1 inside, and ramps from and to 0 over its fades.</summary>
public abstract class TimelineClip
{
    /// <summary>Seconds from the timeline's beginning.</summary>
    [Authored] public float From, To;
    [Authored] public float FadeIn, FadeOut;

    public float WeightAt(float time) => time < From || time >= To ? 0 : Math.Min(Ramp(time - From, FadeIn), Ramp(To - time, FadeOut));

    static float Ramp(float seconds, float fade) => seconds >= fade ? 1 : seconds / fade;
}

/// <summary>Applies the clips of a track during one play of its timeline.</summary>
public interface ITrackMixer<in TClip>
{
    /// <summary>Called every frame with all clips and the weight of each, also while every weight is 0.</summary>
    void ProcessFrame(IReadOnlyList<TClip> clips, ReadOnlySpan<float> weights);
    /// <summary>Called once, when the timeline ends, stops or is disabled.</summary>
    void OnPlayableDestroy();
}

/// <summary>The base of the track kinds that a game adds itself.</summary>
public abstract class MixerTrack<TClip> : TimelineTrack where TClip : TimelineClip
{
    [Authored] public List<TClip> Clips = [];

    ITrackMixer<TClip>? mixer;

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
        (mixer ??= CreateTrackMixer()).ProcessFrame(Clips, weights);
    }

    internal override void Release()
    {
        mixer?.OnPlayableDestroy();
        mixer = null;
    }
}
