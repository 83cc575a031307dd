namespace Blastrix;

/// <summary>Shakes a ruin while the unit is inside, and rebuilds it brick by brick.</summary>
public class PlatformEstablishAnimation : Component
{
    const float FadeSeconds = 0.25f, SoundDelay = 0.6f;

    [Authored] EventField<CameraRigImpulseArgs> _impulse = new();
    [Authored] ParticleSystem _floatingRocks;
    [Authored] SpriteRenderer _distortionArea;
    [Authored] ParticleSystem _dirtParticle;
    [Authored] AudioClip _establishSfx;
    [Authored] AudioSource _audioSource;
    [Authored] Animator _animator;
    /// <summary>In the order in which the clip places them.</summary>
    [Authored] Transform[] _bricks = [];
    Action? _onEstablishEnded;

    protected override void WhenDisabled()
    {
        Tweens.Kill(_distortionArea);
        _distortionArea.sceneObject.SetActive(false);
    }

    public void GetReadyToEstablish()
    {
        _animator.SetBool("IsReady", true);
        _distortionArea.sceneObject.SetActive(true);
        FadeDistortionTo(1);
        _floatingRocks.Play();
    }

    public void StopEstablishing()
    {
        _animator.SetBool("IsReady", false);
        CalmDown();
    }

    public void Establish(Action onEstablishEnded)
    {
        Tweens.Call(SoundDelay, () => _audioSource.PlayOneShot(_establishSfx)).InRealTime().For(_audioSource);
        _animator.SetBool("IsReady", true);
        _animator.SetTrigger("Establish");
        CalmDown();
        _onEstablishEnded = onEstablishEnded;
    }

    /// <summary>Drops the bricks again, after a repair that the player could not pay.</summary>
    public void Collapse() => _animator.SetTrigger("Collapse");

    /// <summary>Called by the clip when a brick has landed.</summary>
    public void BrickEstablished(int index)
    {
        _dirtParticle.transform.Position = _bricks[index].Position;
        _dirtParticle.Restart();
        _impulse.Raise(null, new(1));
        if (index + 1 == _bricks.Length) _onEstablishEnded?.Invoke();
    }

    void CalmDown()
    {
        FadeDistortionTo(0).Then(() => _distortionArea.sceneObject.SetActive(false));
        _floatingRocks.Stop();
    }

    Tween FadeDistortionTo(float alpha)
    {
        Tweens.Kill(_distortionArea);
        return _distortionArea.FadeTo(alpha, FadeSeconds);
    }
}
