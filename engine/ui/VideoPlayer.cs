namespace Engine;

/// <summary>Shows a film over and over in the image beside it, also while the game stands still.</summary>
public sealed class VideoPlayer : Component
{
    [Authored] VideoClip? _clip;
    Image? screen;
    float time;

    /// <summary>Another film begins at its beginning.</summary>
    public VideoClip? Clip
    {
        get => _clip;
        set
        {
            if (value != _clip) FreeFilm();
            (_clip, time) = (value, 0);
            Show();
        }
    }

    protected internal override void WhenEnabled()
    {
        screen = GetComponent<Image>();
        Show();
    }

    protected internal override void WhenDisabled() => FreeFilm();

    protected internal override void WhenTicked()
    {
        if (!_clip.IsAlive()) return;
        time += Clock.RealDelta;
        Show();
    }

    /// <summary>A film takes as much of the graphics card as all icons of a panel, so it does not wait for the next clean-up.</summary>
    void FreeFilm()
    {
        if (_clip.IsAlive()) _clip.Frames.FirstOrDefault()?.Texture?.Unload();
    }

    void Show()
    {
        if (screen is null || !_clip.IsAlive() || _clip.Frames.Count == 0) return;
        screen.Sprite = _clip.Frames[(int)(time / _clip.Length * _clip.Frames.Count) % _clip.Frames.Count];
    }
}
