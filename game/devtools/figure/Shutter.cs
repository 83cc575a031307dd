namespace Blastrix;

/// <summary>A shutter that rolls up below the top of its frame.</summary>
public class Shutter : Component
{
    /// <summary>The visible part of an open one, and the parts per second.</summary>
    const float Open = 0.16f, Speed = 1.4f;

    public bool IsOpen { get; set; }

    protected override void WhenTicked()
    {
        var height = transform.LocalScale.Y;
        var step = Speed * Clock.Delta;
        transform.LocalScale = new(1, height + Math.Clamp((IsOpen ? Open : 1) - height, -step, step), 1);
    }
}

/// <summary>Opens a shutter until the state exits.</summary>
public class State_OpenShutter : MonoStateComponent
{
    [Authored] Shutter _shutter;
    [Authored] AudioSource _audioSource;
    [Authored] AudioClip _sound;

    protected override void OnEnter() => Move(isOpen: true);
    protected override void OnExit() => Move(isOpen: false);

    void Move(bool isOpen)
    {
        _shutter.IsOpen = isOpen;
        _audioSource.PlayOneShot(_sound);
    }
}
