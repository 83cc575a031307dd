namespace Blastrix;

/// <summary>Plays clips by name, for animation events and calls from content.</summary>
public class BrixSoundPlayComponent : Component
{
    [Authored] EventField<PlaySoundArgs> _playSoundEvent = new();
    [Authored] SoundPlaySettings[] _playSettings = [];
    [Authored] bool _byPassReverbZones = true;
    [Authored] bool _playOnEnable;
    [Authored] float _delay;

    protected override void WhenEnabled()
    {
        if (_playOnEnable) PlayFirstClip();
    }

    public void PlayFirstClip()
    {
        if (_playSettings.Length > 0) Play(_playSettings[0].Name);
    }

    /// <summary>Plays the first entry with that name. Does nothing if there is none or it has no clip.</summary>
    public void Play(string settingsName)
    {
        if (Array.Find(_playSettings, settings => settings.Name == settingsName) is { Clip: { } clip, Volume: var volume })
            _playSoundEvent.Raise(null, new(clip, volume, _delay, _byPassReverbZones));
    }
}

public class SoundPlaySettings
{
    public string Name = "";
    public AudioClip? Clip;
    public float Volume = 1;
}
