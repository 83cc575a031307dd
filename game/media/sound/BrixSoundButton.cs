namespace Blastrix;

/// <summary>Plays a random clip when the button on its object is clicked.</summary>
public class BrixSoundButton : Component
{
    /// <summary>If true, uses the shared clips instead of its own.</summary>
    [Authored] bool _useSO;
    [Authored] AudioClipData[] _audioClips = [];
    [Authored] AudioClipsData? _audioClipSO;
    [Authored] float _delay;
    Button _button = null!;

    protected override void WhenCreated() => _button = GetComponent<Button>()!;
    protected override void WhenEnabled() => _button.Clicked += Play;
    protected override void WhenDisabled() => _button.Clicked -= Play;

    void Play()
    {
        if ((_useSO ? _audioClipSO?.GetRandom() : AudioClipData.AnyOf(_audioClips)) is { } picked)
            PlaySoundExtension.Play(picked.AudioClip, picked.Volume, _delay);
    }
}
