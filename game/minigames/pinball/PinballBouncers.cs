/*
 * Turns contacts with parts of the table into pushes, points and visual reactions. PinballBouncer
 * handles each contact in a fixed order: it asks the subclass for a direction, replaces the ball's
 * velocity with an impulse, and then calls OnBounced for the subclass's own reaction. The table
 * adds the bonus of circle bouncers, while yellow blocks add theirs in OnBounced. Yellow blocks
 * also report to their PinballYellowBlockGroup, which hands itself to them when it is enabled.
 */
namespace Blastrix;

/// <summary>Base class for parts of a pinball table that push the ball away when it touches them.</summary>
public abstract class PinballBouncer : Component, IContactListener
{
    [Authored] float _bounceForce = 5;
    [Authored] float _bonusScore = 100;
    [Authored] AudioClip? _bounceSound;
    [Authored] SceneObject? _floatingText;

    public float BonusScore => _bonusScore;
    /// <summary>
    /// WhenContactBegan checks that the data set exists before it calls OnBounced, so subclasses
    /// can use this there without a check.
    /// </summary>
    protected static DS_PinballGlobal Pinball => DS_PinballGlobal.GlobalSingle;

    void IContactListener.WhenContactBegan(Contact contact)
    {
        // Between two games, the unit, bombs and rocks may touch the table, too.
        if (contact.Body is not { } ball || !GlobalDataSets.TryGetDataSet<DS_PinballGlobal>(out _)) return;
        var direction = DirectionFor(ball, contact);
        // Clearing the velocity makes the rebound independent of how fast the ball came in. A
        // force of 5 on a mass of 0.1 gives a speed of 50, which the table cuts to its limit
        // before the next step.
        ball.Velocity = default;
        ball.AddForce(direction * _bounceForce, ForceMode.Impulse);
        OnBounced(direction);
        PinballEffects.ShowPoints(_floatingText, transform.Position, _bonusScore);
        PinballEffects.Play(_bounceSound, transform.Position);
    }

    protected abstract Vector2 DirectionFor(Body ball, in Contact contact);
    protected abstract void OnBounced(Vector2 direction);

    /// <summary>
    /// A range of 15 turns by -15 to 15 degrees; 0 or less leaves the direction as it is.
    /// </summary>
    protected static Vector2 TurnRandomly(Vector2 direction, float range) =>
        range > 0 ? direction.Rotate(Chance.Range(-range, range)) : direction;
}

public enum BounceVisualType
{
    /// <summary>A short push away from the ball.</summary>
    Punch = 0,
    Scale = 1,
}

/// <summary>A round bouncer. Its bonus is added by the table.</summary>
public class PinballCircleBouncer : PinballBouncer
{
    /// <summary>In degrees.</summary>
    [Authored] float _randomAngleRange = 15;
    [Authored] Transform? _visualTransform;
    [Authored] BounceVisualType _visualType;
    [Authored] float _visualBounceDistance = 0.3f, _visualBounceDuration = 0.05f;
    [Authored] float _scaleMultiplier = 1.3f, _scaleDuration = 0.1f;
    [Authored] PinballLight? _light;
    [Authored] float _lightEnabledTime = 0.3f;
    Tween? _visualTween, _lightTween;

    protected override void WhenDisabled()
    {
        // A killed tween can stop halfway, and the delayed TurnOff is lost with it, so the light
        // and the pose are reset by hand.
        _visualTween?.Kill();
        _lightTween?.Kill();
        _light?.TurnOff();
        _visualTransform?.ResetLocalValues();
    }

    /// <summary>
    /// Points from the bouncer's centre to the ball's, so a ball that hits the left side is sent to
    /// the left.
    /// </summary>
    protected override Vector2 DirectionFor(Body ball, in Contact contact) =>
        TurnRandomly(HVectorMath.Normalize(ball.Position - transform.Position.XY(), out _), _randomAngleRange);

    protected override void OnBounced(Vector2 direction)
    {
        Move(direction);
        if (_light is null) return;
        // Restarts the time for the light. With 0.3 seconds and hits at 0 and 0.2, it goes out at
        // 0.5 instead of 0.3.
        _lightTween?.Kill();
        _light.TurnOn();
        _lightTween = Tweens.Call(_lightEnabledTime, _light.TurnOff).InRealTime();
    }

    void Move(Vector2 direction)
    {
        if (_visualTransform is null) return;
        _visualTween?.Kill();
        // Starts each reaction from rest; otherwise, quick hits would begin at a half-moved or
        // half-scaled pose.
        _visualTransform.ResetLocalValues();
        _visualTween = _visualType == BounceVisualType.Scale
            ? _visualTransform.ScaleTo(_scaleMultiplier, _scaleDuration)
            : _visualTransform.MoveLocalTo((-direction * _visualBounceDistance).XYZ(), _visualBounceDuration);
        _visualTween.Repeated(2, backAndForth: true).Eased(Ease.OutQuad);
    }
}

/// <summary>A slanted bouncer above a flipper, with a rubber band.</summary>
public class PinballSlingBouncer : PinballBouncer
{
    /// <summary>In degrees.</summary>
    [Authored] float _bounceRandomization = 10;
    [Authored] LineRenderer? _lineRenderer;
    [Authored] float _rubberStretchDistance = 0.3f, _rubberSnapDuration = 0.15f;
    [Authored] Ease _rubberEase = Ease.OutElastic;
    Vector3 _pointA, _pointB;
    Tween? _rubberTween;

    protected override void WhenCreated()
    {
        // Keeps the two end points at rest, before a hit inserts a third one between them.
        if (_lineRenderer is not null) (_pointA, _pointB) = (_lineRenderer[0], _lineRenderer[1]);
    }

    protected override void WhenDisabled()
    {
        _rubberTween?.Kill();
        _lineRenderer?.SetPoints(_pointA, _pointB);
    }

    /// <summary>
    /// Uses the bouncer's own right side, so it doesn't matter where the ball hits.
    /// </summary>
    protected override Vector2 DirectionFor(Body ball, in Contact contact) => TurnRandomly(transform.Right.XY(), _bounceRandomization);

    protected override void OnBounced(Vector2 direction)
    {
        _rubberTween?.Kill();
        if (_lineRenderer is not { } band) return;
        var middle = (_pointA + _pointB) / 2;
        // The band's points are local, so the world direction is converted first. With ends at (0,
        // 0) and (2, 0) and a local push along Y, the middle moves from (1, 0) to (1, 0.3).
        var stretched = middle + Vector3.Normalize(transform.InverseTransformDirection(direction.XYZ())) * _rubberStretchDistance;
        var progress = 0f;
        band.SetPoints(_pointA, stretched, _pointB);
        _rubberTween = Tweens.To(() => progress, value => band[1] = Vector3.Lerp(stretched, middle, progress = value), 1,
            _rubberSnapDuration, this)
            .Eased(_rubberEase)
            .Then(() => band.SetPoints(_pointA, _pointB));
    }
}

/// <summary>A target that is switched on and off by hits, and is part of a group.</summary>
public class PinballYellowBlockBouncer : PinballBouncer
{
    [Authored] SceneObject? _toggleObject;
    [Authored] PinballLight? _light;
    PinballYellowBlockGroup? _group;

    /// <summary>
    /// False without a _toggleObject, so such a block counts as switched off for its group.
    /// </summary>
    public bool IsToggleActive => _toggleObject is { ActiveSelf: true };

    public void SetGroup(PinballYellowBlockGroup group) => _group = group;

    public void ResetBlock()
    {
        _toggleObject?.SetActive(true);
        _light?.TurnOff();
    }

    protected override Vector2 DirectionFor(Body ball, in Contact contact) => contact.Normal;

    protected override void OnBounced(Vector2 direction)
    {
        Pinball.TotalScore += BonusScore;
        _toggleObject?.SetActive(!_toggleObject.ActiveSelf);
        _light?.TurnOn();
        // Must come last: the group reads the new state, and its reset turns off the light that
        // was just turned on.
        _group?.OnBlockToggled();
    }
}

/// <summary>Resets its blocks when all of them are switched off.</summary>
public class PinballYellowBlockGroup : Component
{
    [Authored] PinballYellowBlockBouncer[] _blocks = [];

    protected override void WhenEnabled()
    {
        foreach (var block in _blocks) block.SetGroup(this);
    }

    public void OnBlockToggled()
    {
        // Waits until the last active block is hit. With three blocks, two of them off, a hit on
        // the third resets all three.
        if (_blocks.Any(block => block.IsToggleActive)) return;
        foreach (var block in _blocks) block.ResetBlock();
    }
}
