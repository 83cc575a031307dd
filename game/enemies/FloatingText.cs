/*
 * Play writes the text, resets the object and builds one tween sequence for the chosen animation
 * type, which ends by deactivating the object. Movement and scale act on the canvas text, else on
 * the world text, else on the object itself. The running sequence is the state that the methods
 * share: a new play, a deactivation or a disable kills it, so two plays don't drive the text at
 * once.
 */
namespace Blastrix;

/// <summary>
/// A short text that pops up, drifts away while it fades, and deactivates its object. Put the text on a child, since its local position
/// is reset for every play, and let the pool member return on disable.
/// </summary>
public class FloatingText : Component
{
    public enum Direction { Up, Down, Left, Right, UpLeft, UpRight, DownLeft, DownRight, Random }
    public enum AnimationType { Simple, Bounce, Wave, Punch, Expand, Shrink }

    /// <summary>
    /// The sine and cosine of 45 degrees. It gives diagonals a length of 1, so they cover the same
    /// distance as the straight directions.
    /// </summary>
    const float Diagonal = 0.70710677f;

    /// <summary>The text on a canvas. If it is set, the world text is not used.</summary>
    [Authored] Label? _tmpUI;
    [Authored] WorldText? _tmp3D;
    TweenSequence? _sequence;

    Transform Moved => _tmpUI?.transform ?? _tmp3D?.transform ?? transform;

    /// <summary>
    /// Also covers a disable from outside in the middle of a play, which would otherwise leave
    /// tweens running on an inactive object.
    /// </summary>
    protected override void WhenDisabled() => KillSequence();

    public void Play(string text, Direction direction, float duration, float distance) =>
        Play(text, direction, AnimationType.Simple, duration, distance);

    public void Play(string text, Direction direction, AnimationType animationType, float duration, float distance)
    {
        SetText(text);
        sceneObject.SetActive(true);
        ResetState();
        // Read after the reset, because before it the text may still be where the last play's
        // drift ended.
        var start = GetCurrentPosition();
        _sequence = Tweens.Sequence();
        Fill(_sequence, animationType, start, start + GetDirectionVector(direction) * distance, duration);
        _sequence.Then(Deactivate);
    }

    public void SetText(string text)
    {
        if (_tmpUI is not null) _tmpUI.Text = text;
        else if (_tmp3D is not null) _tmp3D.Text = text;
    }

    public void SetAlpha(float alpha)
    {
        if (_tmpUI is not null) _tmpUI.Color = _tmpUI.Color.WithAlpha(alpha);
        else if (_tmp3D is not null) _tmp3D.Alpha = alpha;
    }

    public void SetScale(Vector3 scale) => Moved.LocalScale = scale;
    public Vector3 GetCurrentPosition() => Moved.Position;
    public Tween MoveTo(Vector3 target, float duration) => Moved.MoveTo(target, duration);
    public Tween ScaleTo(Vector3 target, float duration) => Moved.ScaleTo(target, duration);
    /// <summary>
    /// Unlike SetAlpha, this needs one of the two texts: without both it throws.
    /// </summary>
    public Tween FadeTo(float target, float duration) => _tmpUI?.FadeTo(target, duration) ?? _tmp3D!.FadeTo(target, duration);

    public void ResetState()
    {
        // Kill first, or a tween that is still running could overwrite the values set below.
        KillSequence();
        SetAlpha(1);
        SetScale(Vector3.One);
        if (_tmp3D is not null) _tmp3D.transform.LocalPosition = Vector3.Zero;
        if (_tmpUI is not null) _tmpUI.transform.LocalPosition = Vector3.Zero;
    }

    public void Deactivate()
    {
        KillSequence();
        sceneObject.SetActive(false);
    }

    void KillSequence()
    {
        _sequence?.Kill();
        // Deactivate kills the sequence and then disables the object, which calls this again
        // through WhenDisabled. The null makes that second call do nothing.
        _sequence = null;
    }

    /// <summary>
    /// Up is covered by the default arm. Random takes the direction from zero towards a random
    /// point in the square from -1 to 1.
    /// </summary>
    static Vector3 GetDirectionVector(Direction direction) => direction switch
    {
        Direction.Down => -Vector3.UnitY,
        Direction.Left => -Vector3.UnitX,
        Direction.Right => Vector3.UnitX,
        Direction.UpLeft => new(-Diagonal, Diagonal, 0),
        Direction.UpRight => new(Diagonal, Diagonal, 0),
        Direction.DownLeft => new(-Diagonal, -Diagonal, 0),
        Direction.DownRight => new(Diagonal, -Diagonal, 0),
        Direction.Random => Vector3.Zero.DirectionTo(new Vector3(Chance.Range(-1f, 1f), Chance.Range(-1f, 1f), 0)),
        _ => Vector3.UnitY,
    };

    void Fill(TweenSequence sequence, AnimationType type, Vector3 start, Vector3 target, float duration)
    {
        switch (type)
        {
            case AnimationType.Bounce:
                sequence.Append(MoveTo(target, duration).Eased(Ease.OutBounce)).Join(LateFade());
                break;
            case AnimationType.Wave:
                // The halfway point, pushed to the right by 50 units on a canvas or 0.5 in the
                // world. World text going from (0, 0) to (0, 2) passes through (0.5, 1). For a
                // purely horizontal direction the push lies along the path, so it changes the pace
                // and draws no curve.
                var middle = Vector3.Lerp(start, target, 0.5f) + Vector3.UnitX * (_tmpUI is null ? 0.5f : 50);
                sequence.Append(MoveTo(middle, duration / 2).Eased(Ease.OutSine)).Append(MoveTo(target, duration / 2).Eased(Ease.InSine))
                    .Join(Fade());
                break;
            case AnimationType.Punch:
                SetScale(Vector3.Zero);
                // The parts add up to the duration: in 1 second, 0.2 to pop up, 0.3 to hold, and
                // 0.5 to drift and fade together.
                sequence.Append(ScaleTo(Vector3.One, duration * 0.2f).Eased(Ease.OutBack)).AppendPause(duration * 0.3f)
                    .Append(Drift(duration / 2)).Join(FadeTo(0, duration / 2));
                break;
            case AnimationType.Expand:
                SetScale(new(0.5f));
                sequence.Append(ScaleTo(new(1.5f), duration).Eased(Ease.OutQuad)).Join(Drift(duration)).Join(Fade());
                break;
            case AnimationType.Shrink:
                SetScale(new(1.5f));
                sequence.Append(ScaleTo(new(0.3f), duration).Eased(Ease.InQuad)).Join(Drift(duration)).Join(LateFade());
                break;
            default:
                sequence.Append(Drift(duration)).Join(Fade());
                break;
        }

        Tween Drift(float seconds) => MoveTo(target, seconds).Eased(Ease.OutQuad);
        Tween Fade() => FadeTo(0, duration).Eased(Ease.InQuad);
        // Stays opaque for the first fifth. Delay and fade add up to the full duration, so the
        // fade ends together with the movement it is joined to.
        Tween LateFade() => FadeTo(0, duration * 0.8f).Delayed(duration * 0.2f);
    }
}
