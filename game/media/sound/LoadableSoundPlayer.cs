namespace Blastrix;

/// <summary>Keeps a clip loaded while enabled. If the source on its object plays on enable, it starts when the clip has loaded.</summary>
public class LoadableSoundPlayer : Component
{
    [Authored] LoadableReferenceHandlerAudioClip _audioClip = new();
    AudioSource _audioSource = null!;
    bool _isPlayOnAwake;

    protected override void WhenCreated()
    {
        _audioSource = GetComponent<AudioSource>()!;
        _isPlayOnAwake = _audioSource.PlayOnEnable;
        _audioSource.PlayOnEnable = false;
    }

    protected override void WhenEnabled() => _audioClip.RequestAsset(this, OnLoaded).Forget();

    protected override void WhenDisabled()
    {
        _audioSource.Stop();
        _audioClip.RequestRelease(this, OnLoaded);
    }

    void OnLoaded(AudioClip? clip)
    {
        if (clip is null || !_isPlayOnAwake) return;
        _audioSource.Clip = clip;
        _audioSource.Play();
    }
}
