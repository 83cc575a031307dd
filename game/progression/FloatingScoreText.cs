/*
 * Plays one text per use: either SetTextAndPlay first calls Prepare, then starts Float and,
 * through PlayLook, the fade or the extra animations. These routines run side by side and count
 * themselves in _runningRoutineCount. ReturnWhenDone watches that count and hands the object back
 * to its pool at 0. A new call may interrupt a running one, as Prepare stops the old routines and
 * resets the count.
 */
namespace Blastrix;

/// <summary>
/// A floating text in the world for something that was gained. It rises, optionally towards a position, and fades out or changes its
/// colour. Pooled.
/// </summary>
public class FloatingScoreText : Component
{
    [Authored] Color _color = Color.White;
    /// <summary>The height over the share of its duration.</summary>
    [Authored] AnimationCurve _floatingCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] float _floatingMovementMultiplier = 1;
    /// <summary>If true, the horizontal movement has its own curve.</summary>
    [Authored] bool _seperateXAxisCurve;
    [Authored] AnimationCurve _xFloatingCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] float _xFloatingMovementMultiplier = 1;
    [Authored] float _floatingDuration = 1;
    [Authored] float _fadeOutDuration = 0.3f;
    /// <summary>If true, grows and changes colour instead of fading out.</summary>
    [Authored] bool _extraAnimations;
    [Authored] float _scaleInDuration;
    [Authored] AnimationCurve _scaleInCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] float _colorDuration;
    [Authored] Gradient _colorGradient = new();
    GOPoolMember _poolMember = null!;
    WorldText _textElement = null!;
    Routine? _routine;
    Wait _fadeOutDelay = null!;
    int _runningRoutineCount;

    protected override void WhenCreated()
    {
        _poolMember = GetComponent<GOPoolMember>()!;
        _textElement = GetComponent<WorldText>()!;
        // The fade ends together with the rise: with the defaults, it starts after 1 - 0.3 = 0.7
        // seconds.
        _fadeOutDelay = Wait.Seconds(_floatingDuration - _fadeOutDuration);
    }

    public void SetTextAndPlay(Vector3 position, string text)
    {
        Prepare(position, text);
        StartRoutine(Float(0, _floatingCurve));
        PlayLook();
    }

    /// <summary>Also moves horizontally towards the given position, but not beyond it.</summary>
    public void SetTextAndPlay(Vector3 position, Vector3 flyThrough, string text)
    {
        Prepare(position, text);
        var way = HVectorMath.Normalize(flyThrough - position, out var distance);
        var (curve, multiplier) = _seperateXAxisCurve ? (_xFloatingCurve, _xFloatingMovementMultiplier)
            : (_floatingCurve, _floatingMovementMultiplier);
        var end = curve.Evaluate(1);
        // Limits the drift to the target. For a target 3 to the right and 4 up, distance is 5 and
        // way.X is 0.6; a multiplier of 10 with a curve that ends at 1 becomes 5, so the text
        // drifts 0.6 * 5 = 3. An end of 0 does not get to the division.
        if (end * multiplier > distance) multiplier = distance / end;
        StartRoutine(Float(way.X * multiplier, curve));
        PlayLook();
    }

    void Prepare(Vector3 position, string text)
    {
        // Routines of an interrupted use may still be running.
        StopAllRoutines();
        // Stopped routines no longer lower the count, and a leftover would keep ReturnWhenDone
        // waiting.
        _runningRoutineCount = 0;
        transform.Position = position;
        _textElement.Text = text;
        _textElement.Color = _color;
    }

    void PlayLook()
    {
        if (_extraAnimations)
        {
            StartRoutine(Animate(_scaleInDuration,
                share => transform.LocalScale = new(_scaleInCurve.Evaluate(share), _scaleInCurve.Evaluate(share), 1)));
            StartRoutine(Animate(_colorDuration, share => _textElement.Color = _colorGradient.Evaluate(share)));
        }
        else StartRoutine(FadeOut());
        // Started last, since the others raise the count only once they run; at 0 the object would
        // go straight back to the pool.
        this.StartCleanRoutine(ReturnWhenDone(), ref _routine);
    }

    IEnumerator Float(float drift, AnimationCurve xCurve)
    {
        // Float is not an iterator itself, so the start is read during the call. Prepare must have
        // set the position by then.
        var start = transform.Position;
        return Animate(_floatingDuration, share =>
            transform.Position = start
                + new Vector3(drift * xCurve.Evaluate(share), _floatingMovementMultiplier * _floatingCurve.Evaluate(share), 0));
    }

    IEnumerator FadeOut()
    {
        // Counts itself as well as its inner Animate, so that the count does not fall to 0 during
        // the delay.
        _runningRoutineCount++;
        yield return _fadeOutDelay;
        yield return StartRoutine(Animate(_fadeOutDuration, share => _textElement.Alpha = 1 - share));
        _runningRoutineCount--;
    }

    IEnumerator Animate(float duration, Action<float> apply)
    {
        _runningRoutineCount++;
        for (var timer = new Timer(duration); !timer.IsFinished; timer.Tick())
        {
            apply(timer.Percentage);
            yield return null;
        }
        _runningRoutineCount--;
    }

    IEnumerator ReturnWhenDone()
    {
        while (_runningRoutineCount > 0) yield return null;
        _poolMember.ReturnToPool();
    }
}
