/*
 * Aims and throws balls, and settles what happens when they hit. BallThrower reads the mouse on
 * each tick: a press shows the aim line, and a release starts a routine that clones the balls one
 * after another. _isAiming ties the release to an earlier press, and _isThrowing blocks a new aim
 * or throw until the last ball is out. When a BouncyBall enters the trigger of a Damagable, it
 * takes health from it and has VibratorDemo play its selected vibration.
 */
namespace Blastrix;

/// <summary>Throws balls at the mouse: press to aim, release to throw.</summary>
public class BallThrower : Component
{
    [Authored] BouncyBall _ballBlueprint;
    [Authored] Transform _spawnPoint;
    [Authored] float _throwForce = 10;
    [Authored] int _ballCount = 1;
    [Authored] float _spawnDelay = 0.1f;
    /// <summary>Points up, and is stretched to its length.</summary>
    [Authored] Transform _aimLine;
    [Authored] float _aimLineLength = 3;
    bool _isAiming, _isThrowing;

    protected override void WhenStarted() => ShowAimLine(false);

    protected override void WhenTicked()
    {
        HandleInput();
        if (_isAiming) DrawAimLine();
    }

    void HandleInput()
    {
        if (Pointers.HitTest(Mouse.Position) is not null) return; // a button or the panel
        if (Mouse.WasPressed(MouseButton.Left) && !_isThrowing) ShowAimLine(true);
        else if (Mouse.WasReleased(MouseButton.Left) && _isAiming)
        {
            Throw();
            ShowAimLine(false);
        }
    }

    void ShowAimLine(bool isAiming)
    {
        _isAiming = isAiming;
        _aimLine.sceneObject.SetActive(isAiming);
    }

    void DrawAimLine()
    {
        var direction = GetThrowDirection();
        _aimLine.LocalScale = new(1, _aimLineLength, 1);
        // The angle is measured from straight up, because the line points up when it is not
        // turned. A direction of (1, 0) gives -90 degrees, which lays it to the right.
        _aimLine.Rotation = Rotations.AboutZ(float.RadiansToDegrees(MathF.Atan2(-direction.X, direction.Y)));
    }

    Vector2 GetThrowDirection()
    {
        // Both points are in screen coordinates, so the length of the way depends on the
        // resolution; only its direction is used.
        var way = Mouse.Position - Camera.Main!.WorldToScreenPoint(_spawnPoint.Position).XY();
        // Normalizing a zero vector would give NaN, which would spread to the force and the
        // rotation.
        return way.Length() > 0.00001f ? Vector2.Normalize(way) : Vector2.Zero;
    }

    public void Throw()
    {
        if (!_isThrowing) StartRoutine(ThrowBalls(GetThrowDirection()));
    }

    /// <summary>
    /// The direction is fixed at the release, so every ball of a series gets the same push even if
    /// the mouse moves on.
    /// </summary>
    IEnumerator ThrowBalls(Vector2 direction)
    {
        _isThrowing = true;
        for (var i = 0; i < _ballCount; i++)
        {
            // Waits only between balls: three balls with a delay of 0.1 leave at about 0, 0.1 and
            // 0.2 seconds.
            if (i > 0) yield return Wait.Seconds(_spawnDelay);
            var ball = Objects.Clone(_ballBlueprint);
            ball.transform.Position = _spawnPoint.Position;
            ball.GetComponent<Body>()?.AddForce(direction * _throwForce, ForceMode.Impulse);
        }
        _isThrowing = false;
    }
}

/// <summary>Is destroyed when it leaves the screen.</summary>
public class BouncyBall : Component, ITriggerListener
{
    public float Damage = 1;
    [Authored] float _screenBuffer = 1;
    /// <summary>
    /// Keeps a ball alive that starts outside the screen, until it has been seen once.
    /// </summary>
    bool _hasBeenOnScreen;

    protected override void WhenTicked()
    {
        if (Camera.Main is not { } camera) return;
        var place = camera.WorldToScreenPoint(transform.Position).XY();
        // Positive on an axis only beyond an edge. On a screen 800 wide, x = 810 gives max(-810,
        // 10) = 10, and x = 300 gives -300.
        var outside = Vector2.Max(-place, place - Screen.Size);
        if (Math.Max(outside.X, outside.Y) <= 0) _hasBeenOnScreen = true;
        else if (_hasBeenOnScreen && Math.Max(outside.X, outside.Y) > _screenBuffer) Objects.Destroy(sceneObject);
    }

    void ITriggerListener.WhenTriggerEntered(Collider other)
    {
        if (!other.TryGetComponent<Damagable>(out var target)) return;
        target.TakeDamage(Damage);
        VibratorDemo.Instance?.PlayCurrentPreset();
    }
}

/// <summary>A target that grows for a moment when it is hit. At 0, its health starts again.</summary>
public class Damagable : Component
{
    const float GrowTime = 0.2f, ShrinkTime = 0.1f, Growth = 1.2f;

    public float MaxHealth = 3;
    public WorldText HealthText;
    Vector3 _originalScale;

    public float CurrentHealth { get; private set; }

    /// <summary>
    /// The scale is remembered once, before any bounce, so that repeated hits cannot make the
    /// target grow for good.
    /// </summary>
    protected override void WhenCreated() => (_originalScale, CurrentHealth) = (transform.LocalScale, MaxHealth);

    public void TakeDamage(float damage)
    {
        CurrentHealth -= damage;
        if (CurrentHealth > 0) HealthText.Text = $"{CurrentHealth:0}";
        else CurrentHealth = MaxHealth;
        // An older bounce would otherwise go on writing the scale against the new one.
        StopAllRoutines();
        StartRoutine(ScaleBounceEffect());
    }

    IEnumerator ScaleBounceEffect()
    {
        for (var time = 0f; time < GrowTime; time += Clock.Delta)
        {
            transform.LocalScale = _originalScale * float.Lerp(1, Growth, time / GrowTime);
            yield return null;
        }
        for (var time = 0f; time < ShrinkTime; time += Clock.Delta)
        {
            // Starts from the scale of the previous frame rather than from the peak, so the target
            // shrinks faster and faster.
            transform.LocalScale = Vector3.Lerp(transform.LocalScale, _originalScale, time / ShrinkTime);
            yield return null;
        }
        // The loop ends without reaching its full share, so the exact scale is set here.
        transform.LocalScale = _originalScale;
    }
}
