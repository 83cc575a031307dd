namespace Engine;

/// <summary>A volume that many sounds share, such as all music. Groups stand in a tree: the whole sound over effects and music.</summary>
public sealed class AudioMixerGroup : DataAsset
{
    public const float Silent = -80;

    readonly AudioMixerGroup? parent;
    float decibels, gain = 1;

    public AudioMixerGroup(string name, AudioMixerGroup? parent = null)
    {
        this.name = name;
        this.parent = parent;
    }

    /// <summary>0 leaves a sound as it is, -80 and less silences it.</summary>
    public float Volume
    {
        get => decibels;
        set
        {
            decibels = float.IsNaN(value) ? Silent : Math.Clamp(value, Silent, 20);
            gain = decibels <= Silent ? 0 : MathF.Pow(10, decibels / 20);
        }
    }

    internal float Gain => parent is null ? gain : gain * parent.Gain;
}
