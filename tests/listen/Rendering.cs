using Engine;

namespace Listen;

/// <summary>An effect or a piece of music as played by the mixer, alone and without reverb, with its measurements in decibels.</summary>
sealed class Rendering
{
    const float Tail = 0.4f, ShortestLoop = 4;

    readonly float[] stereo;

    public Rendering(string name, SoundPatch patch)
    {
        (Name, Level, IsLoop) = (name, patch.Level, patch.Loop > 0);
        patch.Vary = 0;
        var clip = new AudioClip(name, patch);
        clip.Make();
        Length = clip.Length;

        // Play a short loop several times to include its seam.
        var seconds = IsLoop ? MathF.Ceiling(ShortestLoop / Length) * Length : Length + Tail;
        stereo = new float[2 * (int)(seconds * SoundMixer.Rate)];
        var mixer = new SoundMixer();
        new SoundChannel(mixer, AudioMixer.Main.Effects) { Loop = IsLoop }.Play(clip);
        mixer.Mix(stereo);

        var moments = Loudness.Moments(stereo);
        (Loudest, Whole, Peak) = (moments.Max(), Loudness.Of(moments), Loudness.TruePeak(stereo));
        OnSmallSpeaker = Loudness.Moments(Loudness.OnSmallSpeaker(stereo)).Max();
        if (IsLoop) (Dip, DipsAtSeam) = Loudness.DeepestDip(stereo, Length);
        Spectrogram = new(stereo);
    }

    public string Name { get; }
    public SoundLevel Level { get; }
    public bool IsLoop { get; }
    /// <summary>In seconds.</summary>
    public float Length { get; }
    /// <summary>The loudness of the loudest 0.4 seconds.</summary>
    public float Loudest { get; }
    public float Whole { get; }
    public float Peak { get; }
    /// <summary>The loudest 0.4 seconds on a small loudspeaker.</summary>
    public float OnSmallSpeaker { get; }
    /// <summary>How far a loop falls below its average. At its seam this is an error; elsewhere it may be meant to pulse.</summary>
    public float Dip { get; }
    public bool DipsAtSeam { get; }
    public Spectrogram Spectrogram { get; }

    public void Save(string folder) => WaveFile.Save(Path.Combine(folder, $"{Name}.wav"), stereo);
}
