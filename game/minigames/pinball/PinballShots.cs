namespace Blastrix;

/// <summary>An aimed shot. The table shows what it is worth now.</summary>
public class PinballShot : Component
{
    /// <summary>In ascending order. A new game begins with the second.</summary>
    [Authored] float[] _points = [];
    [Authored] WorldText _text;
    /// <summary>Replaces the text's color while the shot is worth the least.</summary>
    [Authored] Color _lowestColor;
    Color _color;
    PinballShots? _shots;
    int _level;

    public float Points => _points[_level];

    protected override void WhenCreated()
    {
        _color = _text.Color;
        SetLevel(1);
    }

    public void SetGroup(PinballShots shots) => _shots = shots;

    /// <summary>Call this when it has been hit. Its value changes in the next frame, so that everything that reads it for this hit agrees.</summary>
    public void Report() => _shots?.OnHit(this);

    public void Raise()
    {
        if (_level == _points.Length - 1) return;
        SetLevel(_level + 1);
        Tweens.Kill(_text.transform);
        _text.transform.PunchScale(new(0.3f), 0.5f);
    }

    public void SetLevel(int level)
    {
        _level = level;
        _text.Text = DS_PinballGlobal.FormatScore(Points);
        _text.Color = level > 0 ? _color : _lowestColor;
        Tweens.Kill(_text.transform);
        _text.transform.LocalScale = new(0.85f + 0.15f * level);
    }
}

/// <summary>
/// The aimed shots of a table. Each hit lowers the value of that shot to its least and raises the others, so varied play pays more than
/// repeating the easiest shot.
/// </summary>
public class PinballShots : Component
{
    [Authored] PinballShot[] _shots = [];
    PinballShot? _hit;

    protected override void WhenEnabled()
    {
        foreach (var shot in _shots) shot.SetGroup(this);
    }

    protected override void WhenDisabled() => _hit = null;

    public void OnHit(PinballShot hit)
    {
        if (_hit is null) StartRoutine(ChangeValues());
        _hit = hit;
    }

    public void RaiseAll()
    {
        foreach (var shot in _shots) shot.Raise();
    }

    /// <summary>For a new game.</summary>
    public void ResetAll()
    {
        StopAllRoutines();
        _hit = null;
        foreach (var shot in _shots) shot.SetLevel(1);
    }

    IEnumerator ChangeValues()
    {
        yield return Wait.Frame;
        foreach (var shot in _shots)
        {
            if (shot == _hit) shot.SetLevel(0);
            else shot.Raise();
        }
        _hit = null;
    }
}
