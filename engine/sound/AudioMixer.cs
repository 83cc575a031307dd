namespace Engine;

/// <summary>The volume controls: a master volume, and one each for effects and music. The player's settings change them by name.</summary>
public sealed class AudioMixer : DataAsset, IContentValue<AudioMixer>
{
    static AudioMixer() => Statics.OnReset(() =>
    {
        foreach (var group in Main.Groups) group.Volume = 0;
    });

    AudioMixer()
    {
        name = "Main";
        Master = new("MasterVolume");
        Effects = new("SFXVolume", Master);
        Music = new("MusicVolume", Master);
        Groups = [Master, Effects, Music];
    }

    /// <summary>The mixer for all audio sources.</summary>
    public static AudioMixer Main { get; } = new();

    public AudioMixerGroup Master { get; }
    public AudioMixerGroup Effects { get; }
    public AudioMixerGroup Music { get; }
    public IReadOnlyList<AudioMixerGroup> Groups { get; }

    public AudioMixerGroup? Find(string name)
    {
        foreach (var group in Groups)
            if (group.name == name) return group;
        return null;
    }

    /// <summary>Content files refer to the mixer as <c>Main</c>.</summary>
    public static AudioMixer Read(ContentNode node) =>
        node.AsText() == Main.name ? Main : throw node.Wrong($"There is one mixer, {Main.name}, and no {node}.");

    /// <summary>Sets the volume of that name in decibels, from -80 (silent) to 0. Returns false if there is none.</summary>
    public bool SetVolume(string name, float decibels)
    {
        if (Find(name) is not { } group)
        {
            Log.Error($"The mixer has no volume called {name}.", this);
            return false;
        }
        group.Volume = decibels;
        return true;
    }
}

/// <summary>A volume for a group of sounds, such as all music.</summary>
public sealed class AudioMixerGroup : DataAsset, IContentValue<AudioMixerGroup>
{
    const float Silent = -80;

    readonly AudioMixerGroup? _parent;
    float _decibels, _gain = 1;

    internal AudioMixerGroup(string name, AudioMixerGroup? parent = null)
    {
        this.name = name;
        _parent = parent;
    }

    /// <summary>In decibels: 0 does not change a sound, -80 and less silences it.</summary>
    public float Volume
    {
        get => _decibels;
        set
        {
            _decibels = float.IsNaN(value) ? Silent : Math.Clamp(value, Silent, 20);
            _gain = _decibels <= Silent ? 0 : MathF.Pow(10, _decibels / 20);
        }
    }

    /// <summary>Content files use the same names for groups as the settings.</summary>
    public static AudioMixerGroup Read(ContentNode node) => AudioMixer.Main.Find(node.AsText())
        ?? throw node.Wrong(
            $"The mixer has no group {node}, only {string.Join(", ", AudioMixer.Main.Groups.Select(group => group.name))}.");

    internal float Gain => _parent is null ? _gain : _gain * _parent.Gain;
}
