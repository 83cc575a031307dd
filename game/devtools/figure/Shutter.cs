namespace Blastrix;

/// <summary>A shutter that rolls up below the top of its frame. It never shuts anybody in.</summary>
public class Shutter : Component
{
    /// <summary>The visible part of an open one, and the parts per second.</summary>
    const float Open = 0.16f, Speed = 1.4f;

    /// <summary>The room behind it, relative to its parent.</summary>
    [Authored] Vector3 _roomCenter;
    [Authored] Vector3 _roomSize;
    [Authored] LayerMask _visitors = Layers.Everything;
    readonly Collider3D[] _found = new Collider3D[1];

    public bool IsOpen { get; set; }

    bool IsRoomEmpty => Physics3D.OverlapBox(transform.Parent!.Position + _roomCenter, _roomSize / 2, Quaternion.Identity,
        new(_visitors, WithTriggers: false), _found) == 0;

    protected override void WhenTicked()
    {
        var height = transform.LocalScale.Y;
        var step = Speed * Clock.Delta;
        transform.LocalScale = new(1, height + Math.Clamp((IsOpen || !IsRoomEmpty ? Open : 1) - height, -step, step), 1);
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
