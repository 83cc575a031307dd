namespace Blastrix;

/// <summary>
/// Keeps a clip loaded while enabled. If the source on its object plays on enable, it starts when the clip has loaded. A loop later
/// continues where it was interrupted.
/// </summary>
public class LoadableSoundPlayer : Component
{
    [Authored] LoadableReferenceHandlerAudioClip _audioClip = new();
    AudioSource _audioSource = null!;
    bool _isPlayOnAwake;
    float _place;

    protected override void WhenCreated()
    {
        _audioSource = GetComponent<AudioSource>()!;
        _isPlayOnAwake = _audioSource.PlayOnEnable;
        _audioSource.PlayOnEnable = false;
    }

    protected override void WhenEnabled() => _audioClip.RequestAsset(this, OnLoaded).Forget();

    // When this component is disabled, the source has already stopped, so record its position here.
    protected override void WhenTicked()
    {
        if (_audioSource.IsPlaying) _place = _audioSource.Time;
    }

    protected override void WhenDisabled()
    {
        _audioSource.Stop();
        _audioClip.RequestRelease(this, OnLoaded);
    }

    void OnLoaded(AudioClip? clip)
    {
        if (clip is null || !_isPlayOnAwake) return;
        _audioSource.Clip = clip;
        _audioSource.Time = _audioSource.Loop ? clip.BarBefore(_place) : 0;
        _audioSource.Play();
    }
}
