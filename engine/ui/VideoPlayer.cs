namespace Engine;

/// <summary>Plays a video in a loop in the image on the same object, also while the game is paused.</summary>
public sealed class VideoPlayer : Component
{
    [Authored] VideoClip? _clip;
    Image? _screen;
    float _time;

    /// <summary>Another video starts from the beginning.</summary>
    public VideoClip? Clip
    {
        get => _clip;
        set
        {
            if (value != _clip) FreeFilm();
            (_clip, _time) = (value, 0);
            Show();
        }
    }

    protected internal override void WhenEnabled()
    {
        _screen = GetComponent<Image>();
        Show();
    }

    protected internal override void WhenDisabled() => FreeFilm();

    protected internal override void WhenTicked()
    {
        if (!_clip.IsAlive()) return;
        _time += Clock.RealDelta;
        Show();
    }

    /// <summary>A video takes as much graphics memory as all icons of a panel, so free it immediately.</summary>
    void FreeFilm()
    {
        if (_clip.IsAlive()) _clip.Frames.FirstOrDefault()?.Texture?.Unload();
    }

    void Show()
    {
        if (_screen is null || !_clip.IsAlive() || _clip.Frames.Count == 0) return;
        _screen.Sprite = _clip.Frames[(int)(_time / _clip.Length * _clip.Frames.Count) % _clip.Frames.Count];
    }
}
