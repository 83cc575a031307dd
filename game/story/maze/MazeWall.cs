/*
 * Runs a wall's visibility from its start to its reveal, with the fade and the sonar flash beside
 * it. MazeBuilder sets the cells, the bounds and the size of a wall before it begins. OnBegin then
 * shows a plain wall at once, or makes a hidden one listen for contacts and explosions; either
 * leads to SetVisible, which ends the listening and starts MazeWallAppearAnimation.
 * MazeWallSonarInteraction works apart from this and reacts to the radar event alone.
 */
namespace Blastrix;

/// <summary>
/// One rectangular wall of a maze. It is on the minimap while it is visible. A hidden wall appears when it is touched or hit by a blast.
/// </summary>
public class MazeWall : StatelessActor
{
    const float RevealingShareOfBlast = 0.7f;

    public List<Vector3Int> OccupiedCells = [];
    /// <summary>
    /// Inclusive cell coordinates, valid after SetMinMaxValues.
    /// </summary>
    public int MinX, MaxX, MinY, MaxY;
    public List<Vector3Int> MinXCells = [], MaxXCells = [], MinYCells = [], MaxYCells = [];
    [Authored] EventField<ExplosionSignalArgs> _explosionSignal = new();
    /// <summary>If set, the wall is hidden at first.</summary>
    [Authored] MazeWallAppearAnimation? _appearAnimation;

    Collision2DFilter _collisionArea = null!;
    Collider _collider2D = null!;
    MazeWallMiniMapRequester _miniMapRequester = null!;

    public event Action<MazeWall, bool>? onVisibilityChanged;

    public bool IsVisible
    {
        get;
        set
        {
            // The event is raised for real changes, and after the new value is stored, so that
            // handlers can read it from the wall.
            if (field == value) return;
            field = value;
            onVisibilityChanged?.Invoke(this, value);
        }
    }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _collider2D = GetComponent<Collider>()!;
        _collisionArea = GetComponent<Collision2DFilter>()!;
        _miniMapRequester = GetComponent<MazeWallMiniMapRequester>()!;
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        // A hidden wall that was revealed on an earlier visit is hidden again here, which raises
        // the event.
        IsVisible = _appearAnimation is null;
        if (IsVisible) _miniMapRequester.ShowOnMiniMap();
        else
        {
            _collisionArea.Register(CollisionEnter);
            _explosionSignal.Register(this, OnExplosionReceived);
        }
    }

    protected override void OnStop()
    {
        base.OnStop();
        // Also reached by plain walls, which did not register, and by walls already revealed, so
        // unregistering has to cope with absent handlers.
        StopListening();
        _miniMapRequester.HideOnMiniMap();
    }

    public void SetVisible(Vector2 point)
    {
        // Calling this on a visible wall raises no event, but it does replay the fade. The point
        // is where the circle starts, in world coordinates.
        IsVisible = true;
        StopListening();
        _miniMapRequester.ShowOnMiniMap();
        _appearAnimation?.DoAppear(point);
    }

    public void SetMinMaxValues()
    {
        // Without cells the old bounds and lists stay, as Min and Max would throw.
        if (OccupiedCells.Count == 0) return;
        (MinX, MaxX) = (OccupiedCells.Min(cell => cell.X), OccupiedCells.Max(cell => cell.X));
        (MinY, MaxY) = (OccupiedCells.Min(cell => cell.Y), OccupiedCells.Max(cell => cell.Y));
        (MinXCells, MaxXCells) = (OccupiedCells.FindAll(cell => cell.X == MinX), OccupiedCells.FindAll(cell => cell.X == MaxX));
        (MinYCells, MaxYCells) = (OccupiedCells.FindAll(cell => cell.Y == MinY), OccupiedCells.FindAll(cell => cell.Y == MaxY));
    }

    /// <summary>Colliders and sprites are made for a wall of 1 by 1 units, and keep their margins.</summary>
    public void Resize(Vector2 size)
    {
        // Adds the difference, so it must run once per instance: a box of 0.9 by 0.9 resized to 4
        // by 2 becomes 3.9 by 1.9, and a second call would enlarge it again.
        foreach (var box in GetComponentsInChildren<BoxCollider>(true)) box.Size += size - Vector2.One;
        foreach (var sprite in GetComponentsInChildren<SpriteRenderer>(true)) sprite.Size += size - Vector2.One;
    }

    void OnExplosionReceived(EventArgs args, ExplosionSignalArgs explosion)
    {
        var (bounds, blast) = (_collider2D.Bounds, explosion.Position.XY());
        // The nearest point of the wall's bounds, or the blast's own position if that is inside
        // them. With a radius of 3 the wall is revealed up to a distance of 2.1 from this point,
        // and the fade starts there.
        var nearest = Vector2.Clamp(blast, bounds.Min.XY(), bounds.Max.XY());
        if (!IsVisible && Vector2.Distance(nearest, blast) <= RevealingShareOfBlast * explosion.ExplosionRadius) SetVisible(nearest);
    }

    /// <summary>
    /// Without an actor the circle starts at the wall's own position.
    /// </summary>
    void CollisionEnter(Contact contact, IActor? actor) => SetVisible((actor ?? this).MovementTransform.Position.XY());

    void StopListening()
    {
        _collisionArea.Unregister(CollisionEnter);
        _explosionSignal.Unregister(this, OnExplosionReceived);
    }
}

/// <summary>Fades in a hidden wall, in a circle that grows from the point of contact.</summary>
public class MazeWallAppearAnimation : Component
{
    [Authored] float _appearDuration = 2, _appearSize = 10;
    [Authored] Material _appearMaterial;
    [Authored] SpriteRenderer _foregroundRenderer, _backgroundRenderer;

    readonly PropertySet _previousPropertyBlock = new();
    Material? _originalMaterial;

    public bool IsVisible { get; private set; }

    protected override void WhenCreated()
    {
        // Kept before the first fade replaces them, because RestoreMaterial brings both back.
        _originalMaterial = _foregroundRenderer.SharedMaterial;
        _foregroundRenderer.GetProperties(_previousPropertyBlock);
    }

    protected override void WhenDisabled() => Disappear();

    public void DoAppear(Vector2 startPosition)
    {
        // Resets a fade that is still running, so that a repeated call starts from the hidden
        // look.
        Disappear();
        IsVisible = true;
        StartRoutine(Appear(startPosition));
    }

    public void Disappear()
    {
        // The fade has to stop first, or it would set its mask again after the material is
        // restored.
        StopAllRoutines();
        RestoreMaterial();
        (_foregroundRenderer.enabled, _backgroundRenderer.enabled, IsVisible) = (false, true, false);
    }

    IEnumerator Appear(Vector2 start)
    {
        var mask = new PropertySet();
        mask.SetVector("_MaskPosition", new(start, 0, 0));
        (_foregroundRenderer.enabled, _foregroundRenderer.SharedMaterial) = (true, _appearMaterial);
        // With the default values the circle has a size of 5 after 1 second. A duration of 0 skips
        // the loop and shows the wall at once.
        for (var elapsed = 0f; elapsed < _appearDuration; elapsed += Clock.Delta)
        {
            mask.SetFloat("_MaskSize", NorqEasing.EaseInOutSine(0, _appearSize, elapsed / _appearDuration));
            _foregroundRenderer.SetProperties(mask);
            yield return Wait.Frame;
        }
        // The normal material shows the whole foreground, even where the circle has not reached.
        // The background stays on until now, so there is no gap during the fade.
        RestoreMaterial();
        _backgroundRenderer.enabled = false;
    }

    void RestoreMaterial()
    {
        _foregroundRenderer.SetProperties(_previousPropertyBlock);
        _foregroundRenderer.SharedMaterial = _originalMaterial;
    }
}

/// <summary>Makes a wall flash when the sonar passes over it.</summary>
public class MazeWallSonarInteraction : ActorBehaviour
{
    const float CooldownSeconds = 2;

    [Authored] EventField _radarEvent = new();
    [Authored] SpriteRenderer _detectedSprite;
    [Authored] AnimationCurve _detectAlphaCurve = new();
    [Authored] float _detectDuration = 1;

    DS_RadarDetectable _radarDetectable = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _radarDetectable = Actor.GetDataSet<DS_RadarDetectable>();
        _radarDetectable.IsDetected = false;
        var (bounds, flash) = (MazeWallMiniMapRequester.BoundsOf(this), _detectedSprite.transform);
        flash.Position = new(bounds.Center, flash.Position.Z);
        // Cancels the wall's scale, so that the sprite's size can be given in world units: at a
        // world scale of 2 the local scale is 0.5.
        flash.LocalScale = Vector3.One / transform.WorldScale;
        _detectedSprite.Size = bounds.Size;
        _radarEvent.Register(Actor, OnRadarPinged);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _radarEvent.Unregister(Actor, OnRadarPinged);
        StopAllRoutines();
        // A stop in the middle of a flash would otherwise leave the sprite on.
        _detectedSprite.enabled = false;
    }

    void OnRadarPinged(EventArgs args)
    {
        // A new ping also cancels the cooldown of the last one, so the detected state lasts until
        // a flash and its cooldown run through undisturbed.
        StopAllRoutines();
        StartRoutine(Flash());
    }

    IEnumerator Flash()
    {
        _detectedSprite.enabled = true;
        for (var elapsed = 0f; elapsed < _detectDuration; elapsed += Clock.Delta)
        {
            // The curve is read from 0 up to 1, whatever the duration, and changes just the alpha.
            _detectedSprite.Color = _detectedSprite.Color with { A = _detectAlphaCurve.Evaluate(elapsed / _detectDuration) };
            yield return Wait.Frame;
        }
        _detectedSprite.enabled = false;
        yield return Wait.Seconds(CooldownSeconds);
        // Cleared 3 seconds after the ping by default: 1 for the flash and 2 for the cooldown.
        _radarDetectable.IsDetected = false;
    }
}
